#include "platform/desktop.h"

#include <qt6keychain/keychain.h>

#include "platform/qt/ui.h"

namespace {
constexpr char service[] = "QEL";

// The keyring belongs to another program, which may ask for its password. In the meantime, our windows only repaint.
bool Run(QKeychain::Job& job, std::string_view key) {
  job.setAutoDelete(false);
  job.setKey(Q(key));
  QEventLoop loop;
  QObject::connect(&job, &QKeychain::Job::finished, &loop, &QEventLoop::quit, Qt::QueuedConnection);
  job.start();
  loop.exec(QEventLoop::ExcludeUserInputEvents);
  return job.error() == QKeychain::NoError;
}
}  // namespace

std::optional<std::string> Keyring_Read(std::string_view key) {
  if (driver) {
    const auto* secrets = driver->Keyring();
    const auto it = secrets ? secrets->find(std::string(key)) : decltype(secrets->begin()){};
    if (!secrets || it == secrets->end()) return {};
    return it->second;
  }
  App();
  QKeychain::ReadPasswordJob job(service);
  if (!Run(job, key)) return {};
  return S(job.textData());
}

bool Keyring_Write(std::string_view key, std::string_view secret) {
  if (driver) {
    auto* secrets = driver->Keyring();
    if (secrets && secret.empty())
      secrets->erase(std::string(key));
    else if (secrets)
      secrets->insert_or_assign(std::string(key), std::string(secret));
    return secrets;
  }
  App();
  if (secret.empty()) {
    QKeychain::DeletePasswordJob job(service);
    return Run(job, key) || job.error() == QKeychain::EntryNotFound;
  }
  QKeychain::WritePasswordJob job(service);
  job.setTextData(Q(secret));
  return Run(job, key);
}

bool Url_Open(std::string_view url) {
  const QUrl address(Q(url), QUrl::StrictMode);
  if (!address.isValid() || (address.scheme() != "http" && address.scheme() != "https")) return false;
  if (driver) {
    driver->Opened(url);
    return true;
  }
  App();
  return QDesktopServices::openUrl(address);
}
