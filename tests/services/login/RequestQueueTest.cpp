/*
 * Checks that a long queue of user requests is worked off completely once the request at its front
 * is answered.
 */
#include "services/login/RequestQueue.h"

#include "tests/services/friends/SignedIn.h"

namespace qorv {
namespace {

struct RequestQueueTest : SignedIn {};

}  // namespace

// Each of the waiting requests ends as soon as it starts.
TEST_F(RequestQueueTest, CompletesThousandsOfWaitingRequests) {
  constexpr int32_t c_requests = 30000;
  SignIn();
  server.Reply("getAvatarInfo", R"({"status":0,"result":[)" + Record("A") + "]}");
  ClientSocial& social = *ClientSocial::Active();
  int32_t loaded = 0;
  const auto count = [&loaded](const PlatformUsers& a_users) { loaded += static_cast<int32_t>(a_users.size()); };
  // Needs the server, so it holds up the rest.
  social.LoadUsersByHandleID({"A"}, count);
  const Ref<PlayerHandle> known = PlayerHandle::CreateFromJSON(Json::Parse(Record("B")));
  // Starts at 1 because the request above is the first: 1 + 29999 = 30000. If each request started
  // the next from its own callback, the calls would nest this deep.
  for (int32_t i = 1; i < c_requests; ++i) social.LoadUsersByPlayerHandle({known}, count);
  EXPECT_EQ(loaded, 0);
  TestGameServer::Pass(1);
  EXPECT_EQ(loaded, c_requests);
}

}  // namespace qorv
