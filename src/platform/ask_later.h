#pragma once
// While it lives AskSaveChanges doesn't ask: who has changed something stays. For what the program does by itself while
// the user is typing: a question or message would take part of his word.
class AskLater {
 public:
  static bool Now();  // for those who have something else to say
  AskLater();
  ~AskLater();
  AskLater(const AskLater&) = delete;
  AskLater& operator=(const AskLater&) = delete;
};
