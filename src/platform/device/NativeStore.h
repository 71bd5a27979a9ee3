// Opens the page of an app in the device's store: for updates, ratings and the publisher's other games.
#pragma once

#include <string>

namespace qorv {

struct NativeStore {
  static void Open(const std::string& a_bundleID, const std::string& a_appleId);  // does nothing in a content editor
  static std::string GetAppleID();
};

}  // namespace qorv
