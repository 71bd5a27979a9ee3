// Simulates the game server: responds to waiting requests, which are found by their URL.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <string>

#include "net/ServerActionManager.h"

namespace qorv {

struct TestServer {
  using Request = Ref<ServerActionManager::VTSRequest>;

  static size_t Count(const std::string& a_url);
  // Returns the oldest request to that URL without a response, or null.
  static Request Find(const std::string& a_url);
  static void Answer(const std::string& a_url, const std::string& a_result);
  static void Refuse(const std::string& a_url);

 private:
  static bool IsOpen(const Request& a_request, const std::string& a_url);
};

}  // namespace qorv
