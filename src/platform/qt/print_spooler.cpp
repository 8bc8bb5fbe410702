// The spooler, CUPS, comes with every desktop but not with every machine: it is looked for when something is printed.
#include <sys/mman.h>

#include <QLibrary>

#include "platform/qt/print.h"

int Spooler_Print(const PrintOrder& order, const QByteArray& pdf, const QString& name) {
  struct Setting {  // cups_option_t
    const char *name, *value;
  };
  using PrintFile = int (*)(const char* printer, const char* file, const char* title, int count, const Setting*);
  using LastError = int (*)();
  constexpr int unavailable = 0x0502, notSupported = 0x040B;
  if (!order.hasPaper) return notSupported;
  QLibrary cups("cups", 2);
  const auto printFile = reinterpret_cast<PrintFile>(cups.resolve("cupsPrintFile"));
  const auto lastError = reinterpret_cast<LastError>(cups.resolve("cupsLastError"));
  if (!printFile || !lastError) return unavailable;

  // The file that CUPS wants is in memory: no full disk stops it, and no student's data can be found on a disk later.
  QFile file;
  if (!file.open(memfd_create("report", MFD_CLOEXEC), QIODevice::WriteOnly, QFile::AutoCloseHandle) ||
      file.write(pdf) != pdf.size() || !file.flush())
    return unavailable;
  std::vector<Setting> settings;
  for (const auto& [setting, value] : order.settings) settings.push_back({setting.c_str(), value.c_str()});
  const std::string printer = order.printer.substr(0, order.printer.find('/'));  // without the name of its settings
  const int job = printFile(printer.c_str(), Fmt("/proc/self/fd/%d", file.handle()).c_str(), name.toUtf8(),
                            static_cast<int>(settings.size()), settings.data());
  return job ? 0 : lastError();
}
