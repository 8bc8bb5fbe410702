#pragma once
// Window: the login to the database of a building that keeps its own, for commands that bring its data over.

// Keeps SqlSecondConnection open for as long as it lives. Read there inside an OtherTables.
class SecondBuilding {
 public:
  struct LastYear {};
  SecondBuilding();                   // asks for the login
  explicit SecondBuilding(LastYear);  // only where the open database does not have last year's tables
  ~SecondBuilding();
  SecondBuilding(const SecondBuilding&) = delete;
  SecondBuilding& operator=(const SecondBuilding&) = delete;

  bool connected() const { return connected_; }  // false: the user has given up

 private:
  bool connected_;
};
