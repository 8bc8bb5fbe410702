#include "support/certificates.h"

#include <gtest/gtest.h>

#include <QSslCertificate>
#include <QSslConfiguration>
#include <cstdlib>
#include <filesystem>

#include "platform/qt/ui.h"

namespace {
struct Certificates {
  Certificates() {
    App();  // loads Qt's support for certificates
    std::filesystem::create_directory(folder);
    authority("known");
    authority("unknown");
    signedBy("known", "good", "localhost", 2);
    signedBy("known", "elsewhere", "mail.example", 2);
    signedBy("known", "expired", "localhost", 0);
    signedBy("unknown", "stranger", "localhost", 2);
    for (const char* own : {"own", "impostor"}) authority(own);
    QSslConfiguration trusting = QSslConfiguration::defaultConfiguration();
    trusting.addCaCertificates(QString::fromStdString(folder + "known.pem"));
    QSslConfiguration::setDefaultConfiguration(trusting);
  }
  void run(const std::string& command) const {
    EXPECT_EQ(std::system(("cd " + folder + " && exec 2>log && " + command).c_str()), 0) << command;
  }
  void authority(const std::string& name) const {
    run("openssl req -x509 " + key + " -keyout key -out cert -subj /CN=localhost -days 2");
    run("cat cert key >" + name + ".pem");
  }
  void signedBy(const std::string& issuer, const std::string& name, const std::string& host, int days) const {
    run("openssl req " + key + " -keyout key -out request -subj /CN=" + host + " -addext subjectAltName=DNS:" + host);
    run("openssl x509 -req -in request -copy_extensions copy -out cert -days " + std::to_string(days) + " -CA " +
        issuer + ".pem -CAkey " + issuer + ".pem");
    run("cat cert key >" + name + ".pem");
  }

  const std::string folder = std::string(std::getenv("QEL_TEST_FOLDER")) + "/certificates/";
  const std::string key = "-newkey ec -pkeyopt ec_paramgen_curve:P-256 -nodes";
};
}  // namespace

std::string TestCertificate(const std::string& name) {
  static const Certificates all;
  return all.folder + name + ".pem";
}
