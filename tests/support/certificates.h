#pragma once
// Server certificates, made for the test run: PEM files with their keys.
#include <string>

// "good" is for localhost, from an authority that this program trusts from then on. "elsewhere" and "expired" differ
// only in host name or date. "stranger" has an unknown authority. "own" and "impostor" have none, and the same name.
std::string TestCertificate(const std::string& name);
