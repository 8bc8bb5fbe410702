#pragma once
#include "platform/print.h"
#include "platform/qt/ui.h"

// Plays the user for as long as it lives. What one action causes is drawn before the next.
class BenchUser : Driver {
 public:
  explicit BenchUser(std::function<void()> act) : act_(std::move(act)) { driver = this; }
  ~BenchUser() override { driver = nullptr; }

 private:
  void Step() override {
    acted_ = !acted_;
    if (acted_) return act_();
    Deliver();
  }
  bool Idle() override { return false; }
  void Polled() override {}
  std::string System(std::string_view, std::string_view) override { return ""; }
  void Printed(const std::vector<Page>&) override {}
  void Beeped() override {}
  void Opened(std::string_view) override {}
  std::map<std::string, std::string>* Keyring() override { return nullptr; }

  std::function<void()> act_;
  bool acted_ = true;
};

inline void closePreview() { Dlg_Front()->findChild<QPushButton*>("cancel_2")->click(); }

inline void previewOneWord() {  // the time that the window itself takes, whatever it shows
  const BenchUser clerk(closePreview);
  PrintJob_Preview([] { ReportText_At(0, Align::Left, "Query"); });
}
