#include "tests/simulation/combat/TestServer.h"

namespace qorv {

size_t TestServer::Count(const std::string& a_url) {
  return static_cast<size_t>(std::ranges::count_if(ServerActionManager::Get().WaitingRequests(),
                                                   [&](const Request& a_request) { return IsOpen(a_request, a_url); }));
}

TestServer::Request TestServer::Find(const std::string& a_url) {
  const auto& requests = ServerActionManager::Get().WaitingRequests();
  const auto found = std::ranges::find_if(requests, [&](const Request& a_request) { return IsOpen(a_request, a_url); });
  return found == requests.end() ? nullptr : *found;
}

void TestServer::Answer(const std::string& a_url, const std::string& a_result) {
  const Request request = Find(a_url);
  ASSERT_TRUE(request) << a_url;
  request->OnSuccess(New<QVServiceClient::ServiceResponse>(0, a_result).Get());
}

void TestServer::Refuse(const std::string& a_url) {
  const Request request = Find(a_url);
  ASSERT_TRUE(request) << a_url;
  const bool isHandled = request->OnFail();
  if (isHandled && !request->IsDone()) {  // the request has no callback for failures, but accepts any response
    request->OnSuccess(New<QVServiceClient::ServiceResponse>(1, std::nullopt).Get());
  }
}

bool TestServer::IsOpen(const Request& a_request, const std::string& a_url) {
  return a_request->URL() == a_url && !a_request->IsDone();
}

}  // namespace qorv
