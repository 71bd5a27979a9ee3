// Opens the page of an app in the device's store: for updates, ratings and other games of the maker.
#pragma once

#include <string>

namespace qorv {

struct NativeStore {
  static void Open(const std::string& a_bundleID, const std::string& a_appleId);  // nothing while content is edited
  static std::string GetAppleID();
};

}  // namespace qorv
