#include "mail/net_link.h"

#include <QDeadlineTimer>
#include <QEventLoop>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QSslCertificate>
#include <QSslSocket>
#include <QTimer>

#include "platform/text.h"
#include "session/session.h"

namespace {
constexpr int patience = 30'000, longestAnswer = 60'000;  // milliseconds
constexpr qint64 longestLine = 64 * 1024;                 // no server needs more

// The district may name its mail server's own certificate, which no authority has signed. It is accepted, unless it has
// expired.
QList<QSslError> acceptedOfOwnCertificate() {
  QList<QSslError> accepted;
  if (MailServerCertificate.empty()) return accepted;
  const auto file = QSslCertificate::fromPath(QString::fromStdString(MailServerCertificate.string()));
  if (file.isEmpty()) return accepted;
  for (const auto kind :
       {QSslError::SelfSignedCertificate, QSslError::HostNameMismatch, QSslError::CertificateUntrusted,
        QSslError::UnableToGetLocalIssuerCertificate, QSslError::UnableToVerifyFirstCertificate})
    accepted.append(QSslError(kind, file.first()));
  return accepted;
}

std::string reasonOf(const QSslSocket& socket) {
  const auto refused = socket.sslHandshakeErrors();
  if (!refused.isEmpty())
    return "The SMTP server's certificate was not accepted: " +
           Text_FromUtf8(refused.first().errorString().toStdString()) +
           ".\n\nIf the server is the district's own, put its certificate next to District.ini, and enter the file's "
           "name there as MailServerCertificate. An expired certificate must be renewed on the server.";
  switch (socket.error()) {
    case QAbstractSocket::HostNotFoundError: return "The server was not found.";
    case QAbstractSocket::ConnectionRefusedError: return "No server answers at this port.";
    case QAbstractSocket::SocketTimeoutError: return "The server did not answer.";
    case QAbstractSocket::SslHandshakeFailedError: return "The server offers no secure connection at this port.";
    default: return Text_FromUtf8(socket.errorString().toStdString());
  }
}
}  // namespace

HostPort SplitHostPort(std::string_view server, int otherwise) {
  const std::size_t colon = std::min(server.find(':'), server.size());
  const std::string_view port = server.substr(std::min(colon + 1, server.size()));
  return {std::string(server.substr(0, colon)), port.empty() ? otherwise : Num_FromText(port)};
}

NetLink::NetLink(std::function<bool()> goOn) : goOn_(std::move(goOn)) {}
NetLink::~NetLink() {
  if (socket_) socket_->disconnectFromHost();
}

// Waits in steps that are short enough for the user's Stop. False: `wait` never succeeded, or the link has ended.
bool NetLink::waitUpTo(int longest, const std::function<bool(int)>& wait) {
  constexpr int step = 100;
  const QDeadlineTimer due(longest);
  while (!stopped_ && !due.hasExpired()) {
    if (wait(std::min(step, static_cast<int>(due.remainingTime()) + 1))) return true;
    if (socket_->state() == QAbstractSocket::UnconnectedState) return false;
    stopped_ = !goOn_();
  }
  return false;
}

bool NetLink::open(const HostPort& server, bool secure) {
  const QString host = QString::fromStdString(Text_ToUtf8(server.host));
  const auto port = static_cast<quint16>(server.port);
  if (port != server.port || port == 0) {
    problem_ = "A port is a number from 1 to 65535.";
    return false;
  }
  socket_ = std::make_unique<QSslSocket>();
  answer_ = std::make_unique<QDeadlineTimer>(longestAnswer);
  socket_->ignoreSslErrors(acceptedOfOwnCertificate());
  socket_->connectToHost(host, port);
  const auto connects = [&](int milliseconds) {  // waitForConnected would give up after a step
    QEventLoop step;
    QTimer::singleShot(milliseconds, &step, &QEventLoop::quit);
    QObject::connect(socket_.get(), &QAbstractSocket::connected, &step, &QEventLoop::quit);
    QObject::connect(socket_.get(), &QAbstractSocket::errorOccurred, &step, &QEventLoop::quit);
    if (closed()) step.exec(QEventLoop::ExcludeUserInputEvents);
    return !closed();
  };
  if (!waitUpTo(patience, connects)) {
    const bool hasEnded = socket_->state() == QAbstractSocket::UnconnectedState;
    problem_ = hasEnded ? reasonOf(*socket_) : "The server did not answer.";
    return false;
  }
  return !secure || startEncryption();
}

bool NetLink::encrypt() {
  socket_->readAll();  // anyone between us and the server could have added it
  return startEncryption();
}

bool NetLink::startEncryption() {
  socket_->startClientEncryption();
  const bool done = waitUpTo(patience, [&](int milliseconds) { return socket_->waitForEncrypted(milliseconds); });
  problem_ = done ? "" : reasonOf(*socket_);
  return done;
}

bool NetLink::send(std::string_view text) {
  if (!socket_->isOpen() || closed()) return false;
  socket_->write(text.data(), static_cast<qint64>(text.size()));
  while (socket_->bytesToWrite() + socket_->encryptedBytesToWrite() > 0)
    if (!waitUpTo(patience, [&](int milliseconds) { return socket_->waitForBytesWritten(milliseconds); })) return false;
  answer_->setRemainingTime(longestAnswer);
  return true;
}

std::optional<std::string> NetLink::line() {
  while (!socket_->canReadLine()) {
    if (closed()) return {};
    const int wait = std::min(patience, static_cast<int>(answer_->remainingTime()));
    const bool more = wait > 0 && socket_->bytesAvailable() < longestLine &&
                      waitUpTo(wait, [&](int milliseconds) { return socket_->waitForReadyRead(milliseconds); });
    if (!more && !socket_->canReadLine()) return {};
  }
  if (!socket_->isOpen()) return {};
  const QByteArray text = socket_->readLine();
  return text.left(text.size() - (text.endsWith("\r\n") ? 2 : 1)).toStdString();
}

bool NetLink::closed() const { return socket_->state() != QAbstractSocket::ConnectedState; }

bool NetLink::beginsInClear() const {
  return socket_ && socket_->error() == QAbstractSocket::SslHandshakeFailedError &&
         socket_->sslHandshakeErrors().isEmpty();
}

std::optional<std::string> Http_Get(const std::string& server, const std::string& path,
                                    std::span<const HttpHeader> headers, std::int64_t longest) {
  QUrl url;
  url.setScheme("http");
  url.setAuthority(QString::fromStdString(Text_ToUtf8(server)));
  url.setPath(QString::fromStdString("/" + path));
  QNetworkRequest request(url);
  for (const auto& [name, value] : headers) request.setRawHeader(name, value);

  QNetworkAccessManager network;
  const std::unique_ptr<QNetworkReply> reply(network.get(request));
  QEventLoop waiting;
  QObject::connect(reply.get(), &QNetworkReply::finished, &waiting, &QEventLoop::quit, Qt::QueuedConnection);
  QObject::connect(reply.get(), &QNetworkReply::readyRead, reply.get(), [&] {
    if (reply->bytesAvailable() > longest) reply->abort();
  });
  QTimer::singleShot(longestAnswer, reply.get(), &QNetworkReply::abort);  // even if it comes a byte at a time
  waiting.exec(QEventLoop::ExcludeUserInputEvents);
  if (reply->error() != QNetworkReply::NoError ||
      reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt() != 200)
    return {};
  return reply->readAll().toStdString();
}
