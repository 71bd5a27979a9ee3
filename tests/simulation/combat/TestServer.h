// Stands in for the game server: answers what waits to be sent, by the name of the call.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <string>

#include "net/ServerActionManager.h"

namespace qorv {

struct TestServer {
  using Request = Ref<ServerActionManager::VTSRequest>;

  static size_t Count(const std::string& a_url) {
    return static_cast<size_t>(
        std::ranges::count_if(ServerActionManager::Instance()->WaitingRequests(),
                              [&](const Request& a_request) { return IsOpen(a_request, a_url); }));
  }
  // The oldest that has no answer yet; may be none.
  static Request Find(const std::string& a_url) {
    const auto& requests = ServerActionManager::Instance()->WaitingRequests();
    const auto found =
        std::ranges::find_if(requests, [&](const Request& a_request) { return IsOpen(a_request, a_url); });
    return found == requests.end() ? nullptr : *found;
  }
  static void Answer(const std::string& a_url, const std::string& a_result) {
    const Request request = Find(a_url);
    ASSERT_TRUE(request) << a_url;
    request->OnSuccess(New<QVServiceClient::ServiceResponse>(0, a_result).Get());
  }
  static void Refuse(const std::string& a_url) {
    const Request request = Find(a_url);
    ASSERT_TRUE(request) << a_url;
    request->OnFail();
  }

 private:
  static bool IsOpen(const Request& a_request, const std::string& a_url) {
    return a_request->URL() == a_url && !a_request->IsDone();
  }
};

}  // namespace qorv
