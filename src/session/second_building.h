#pragma once
// Window: the login to a building's own database, for commands that bring its data over.

// Keeps SqlSecondConnection open for as long as it lives. Read from it inside an OtherTables.
class SecondBuilding {
 public:
  struct LastYear {};
  SecondBuilding();                   // asks for the login
  explicit SecondBuilding(LastYear);  // asks only if the open database does not have last year's tables
  ~SecondBuilding();
  SecondBuilding(const SecondBuilding&) = delete;
  SecondBuilding& operator=(const SecondBuilding&) = delete;

  bool connected() const { return connected_; }  // false: the user has given up, or knows why

 private:
  bool connected_;
};
