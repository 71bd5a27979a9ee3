// Stands in for the game server: answers what waits to be sent, by the name of the call.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <string>

#include "net/ServerActionManager.h"

namespace qorv {

struct TestServer {
  using Request = Ref<ServerActionManager::VTSRequest>;

  static size_t Count(const std::string& a_url);
  // The oldest that has no answer yet; may be none.
  static Request Find(const std::string& a_url);
  static void Answer(const std::string& a_url, const std::string& a_result);
  static void Refuse(const std::string& a_url);

 private:
  static bool IsOpen(const Request& a_request, const std::string& a_url);
};

}  // namespace qorv
