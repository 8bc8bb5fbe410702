#include "support/peer.h"

#include <QFile>
#include <QSslKey>
#include <QSslSocket>
#include <QTcpServer>

#include "platform/qt/ui.h"

namespace {
class Server : public QTcpServer {
 protected:
  void incomingConnection(qintptr handle) override {
    auto socket = std::make_unique<QSslSocket>();
    socket->setSocketDescriptor(handle);
    addPendingConnection(socket.release());
  }
};

bool encrypt(QSslSocket& socket, const std::string& certificate) {
  const QString file = QString::fromStdString(certificate);
  QFile key(file);
  key.open(QIODevice::ReadOnly);
  socket.setLocalCertificate(file);
  socket.setPrivateKey(QSslKey(&key, QSsl::Ec));
  socket.startServerEncryption();
  return socket.waitForEncrypted(5000);
}

bool send(QSslSocket& socket, const std::string& text) {
  for (const char c : text) {
    if (socket.state() != QAbstractSocket::ConnectedState) return false;
    if (c != '\a' && c != '\f') {
      socket.write(&c, 1);
      continue;
    }
    socket.flush();
    if (c == '\a') return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
  }
  socket.flush();
  return true;
}
}  // namespace

Peer::Peer(Play play) {
  App();  // sockets in other threads need it too
  std::promise<int> port;
  thread_ = std::jthread([&, play = std::move(play)](const std::stop_token& stop) { run(play, port, stop); });
  port_ = port.get_future().get();
}

void Peer::run(const Play& play, std::promise<int>& port, const std::stop_token& stop) {
  Server server;
  server.listen(QHostAddress::LocalHost);
  port.set_value(server.serverPort());
  while (!stop.stop_requested()) {
    if (!server.waitForNewConnection(10)) continue;
    const std::unique_ptr<QSslSocket> socket(dynamic_cast<QSslSocket*>(server.nextPendingConnection()));
    const auto secure = [&] { return encrypt(*socket, play.certificate) && (heard_.push_back("(secure)"), true); };
    if ((play.secure && !secure()) || !send(*socket, play.greeting)) continue;
    while (!stop.stop_requested()) {
      if (!socket->canReadLine() && !socket->waitForReadyRead(10) && socket->state() != QTcpSocket::ConnectedState)
        break;
      if (!socket->canReadLine()) continue;
      const std::string line = socket->readLine().trimmed().toStdString();
      heard_.push_back(line);
      if (!send(*socket, play.answer(line)) || (line == "STARTTLS" && !secure())) break;
    }
  }
}

const std::vector<std::string>& Peer::heard() {
  thread_.request_stop();
  if (thread_.joinable()) thread_.join();
  return heard_;
}
