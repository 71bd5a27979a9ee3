/*
 * Checks that LocalUserFramework initializes a user once, holds back the loading of friends until
 * then and lets waiting callers share one load. TestUser forwards its public methods to the
 * framework, which in turn calls its InitializeInternal, LoadFriendsFromAccount and ClearFriends.
 * The test ends the initialization by setting isReady and running frames, and ends a load by
 * calling the callback kept in loads.
 */
#include "services/login/providers/LocalUserFramework.h"

#include <gmock/gmock.h>

#include "engine/frame/FrameLoop.h"
#include "engine/routines/Routine.h"
#include "foundation/json/Json.h"

namespace qorv {
namespace {

// A local user whose initialization and friends are controlled by the test.
struct TestUser final : Object, ILocalUserExt {
  bool Initialized() const override { return framework.Initialized(); }
  Credentials GetCredentials() const override { return {{"id", "7"}, {"token", "t"}}; }
  void Clear() override {}
  void ClearFriends() override { ++cleared; }
  Json CredentialsToJSON() const override { return framework.CredentialsToJSON(); }
  void Initialize() override { framework.Initialize(); }
  void LoadFriends(std::function<void(bool)> a_onLoaded) override { framework.LoadFriends(std::move(a_onLoaded)); }
  void LoadFriendsFromAccount(std::function<void(bool)> a_onLoaded) override { loads.push_back(std::move(a_onLoaded)); }
  void PopulateFormData(WebForm& a_form) const override { framework.PopulateFormData(a_form); }
  Routine InitializeInternal() override {
    ++begun;
    // The condition is checked again as frames pass, so isReady takes effect during the frames
    // that follow, not immediately.
    co_await While([this] { return !isReady; });
  }

  LocalUserFramework framework{*this};
  bool isReady = false;
  int32_t begun = 0;
  int32_t cleared = 0;
  std::vector<std::function<void(bool)>> loads;
};

}  // namespace

TEST(LocalUserFrameworkTest, LoadsFriendsAfterInitialization) {
  const auto user = New<TestUser>();
  std::string told;
  const auto load = [&](char a_name) {
    user->LoadFriends([&told, a_name](bool a_isLoaded) { told += a_isLoaded ? a_name : '-'; });
  };
  user->Initialize();
  user->Initialize();
  load('a');
  load('b');
  for (int i = 0; i < 5; ++i) FrameLoop::Step(0.1f);
  EXPECT_FALSE(user->Initialized());
  EXPECT_TRUE(user->loads.empty());

  user->isReady = true;
  for (int i = 0; i < 5; ++i) FrameLoop::Step(0.1f);
  ASSERT_EQ(user->loads.size(), 1U);
  // The load is open at this point. Its callers are still told of success, but the result is
  // discarded, which makes the second call of ClearFriends. The request for c must therefore start
  // a new load.
  user->framework.ClearFriends();  // also discards friends that are still being loaded
  user->loads[0](true);
  EXPECT_EQ(told, "ab");
  EXPECT_EQ(user->cleared, 2);

  load('c');
  ASSERT_EQ(user->loads.size(), 2U);
  user->loads[1](true);
  // The friends loaded for c are present, so d is called at once and once more after the reload,
  // which gives "dd".
  load('d');  // called immediately, and again after the friends have been reloaded
  user->loads[2](true);
  EXPECT_EQ(told, "abcdd");
  EXPECT_EQ(user->begun, 1);
  EXPECT_EQ(user->CredentialsToJSON().ToText(), R"({"id":"7","token":"t"})");
}

}  // namespace qorv
