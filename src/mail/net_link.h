#pragma once
// Connections to other machines. The source file is the only one outside the platform that uses Qt.
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

class QDeadlineTimer;
class QSslSocket;

struct HostPort {
  std::string host;
  int port = 0;
};
HostPort SplitHostPort(std::string_view server, int otherwise);  // "host" or "host:port"

// A connection for lines of text. Each call waits until it is done: at most 30 seconds for a sign of the other side,
// and a minute for the whole answer to what was sent.
class NetLink {
 public:
  // `goOn` is called several times a second while the other side keeps us waiting; false: every call fails from now on.
  explicit NetLink(std::function<bool()> goOn);
  ~NetLink();
  bool open(const HostPort&, bool secure);
  bool encrypt();  // from now on
  bool send(std::string_view);
  std::optional<std::string> line();  // without its line end; none: the other side has closed, or is silent
  bool closed() const;
  bool stopped() const { return stopped_; }                // by goOn
  bool beginsInClear() const;                              // secure `open` failed: the server begins unencrypted
  const std::string& problem() const { return problem_; }  // why open or encrypt has failed: a sentence for the user

 private:
  bool startEncryption();
  bool waitUpTo(int longest, const std::function<bool(int milliseconds)>& wait);
  const std::function<bool()> goOn_;
  bool stopped_ = false;
  std::unique_ptr<QSslSocket> socket_;
  std::unique_ptr<QDeadlineTimer> answer_;
  std::string problem_;
};

struct HttpHeader {
  const char *name, *value;
};
// The body of the answer; none: no answer, a status other than 200, or more than `longest` bytes.
std::optional<std::string> Http_Get(const std::string& server, const std::string& path,
                                    std::span<const HttpHeader> headers, std::int64_t longest);
