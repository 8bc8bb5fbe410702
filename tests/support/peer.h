#pragma once
// Plays another machine in a thread of its own. It speaks in lines.
#include <functional>
#include <future>
#include <string>
#include <thread>
#include <vector>

class Peer {
 public:
  struct Play {
    std::function<std::string(const std::string& line)> answer;  // sent as it is, but "\f" pauses and "\a" hangs up
    std::string greeting = {};
    std::string certificate = {};  // a PEM file with its key. Encrypts after STARTTLS
    bool secure = false;           // from the first byte
  };
  explicit Peer(Play);
  int port() const { return port_; }
  // Ends the play. Returns the lines that came, with "(secure)" where encryption began.
  const std::vector<std::string>& heard();

 private:
  void run(const Play&, std::promise<int>&, const std::stop_token&);
  std::vector<std::string> heard_;
  int port_ = 0;
  std::jthread thread_;
};
