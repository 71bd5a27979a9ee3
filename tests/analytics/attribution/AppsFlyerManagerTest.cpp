#include "analytics/attribution/AppsFlyerManager.h"

#include <gmock/gmock.h>

#include "analytics/attribution/AppsFlyerMarketing.h"
#include "driver/TestClock.h"
#include "engine/content/Content.h"
#include "services/login/LoginIDs.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using Pair = IAppsFlyerManager::KeyValuePair;

struct AppsFlyerManagerTest : testing::Test {
  TestClock clock;
  AttributionStandIn sdk;

  AppsFlyerManagerTest() {
    Content::SetFolder("content");
    LoginIDs::SetCID("C1");
  }
  static AppsFlyerManager& Manager() { return AppsFlyerManager::Get(); }
};

TEST_F(AppsFlyerManagerTest, StartsTrackingOnceAndReportsPlayTime) {
  std::vector<std::string> told;
  const auto pass = [&](int a_seconds) {
    for (int i = 0; i < a_seconds; ++i) {
      clock.Frames(1, 1);
      for (const auto& event : sdk.events) told.push_back(std::to_string(int(clock.Real()) - 1000) + " " + event.name);
      sdk.events.clear();
    }
  };
  Manager().PostEvent("af_early", {});
  Manager().Register();
  pass(100);
  Manager().Register();
  pass(610);
  EXPECT_EQ(sdk.starts, 1);
  EXPECT_EQ(sdk.customerID, "C1");
  EXPECT_THAT(told, ElementsAre("1 af_login", "101 af_login", "300 af_update", "400 af_update", "600 af_update",
                                "700 af_update"));
}

TEST_F(AppsFlyerManagerTest, AcceptsValuesAsPairsOrMap) {
  using Map = std::map<std::string, std::string>;
  Manager().Register();
  sdk.events.clear();
  EXPECT_TRUE(Manager().PostEvent("none", {}));
  EXPECT_TRUE(Manager().PostEvent("pairs", {Pair{"b", "1"}, Pair{"a", "2"}}));
  EXPECT_TRUE(Manager().PostEvent("map", {Map{{"c", "3"}}}));
  EXPECT_THROW(Manager().PostEvent("maps", {Map{}, Map{}}), std::invalid_argument);
  EXPECT_THROW(Manager().PostEvent("text", {"a"}), std::invalid_argument);
  ASSERT_EQ(sdk.events.size(), 3U);
  EXPECT_TRUE(sdk.events[0].values.empty());
  EXPECT_EQ(sdk.events[1].values, (AttributionSdk::Values{{"b", "1"}, {"a", "2"}}));
  EXPECT_EQ(sdk.events[2].values, (AttributionSdk::Values{{"c", "3"}}));
}

TEST_F(AppsFlyerManagerTest, IgnoresInvalidData) {
  sdk.conversionData = R"({"af_sub1":"baron","af_sub2":"7","is_first_launch":true,"media_source":"af_app_invites"})";
  Manager().Register();
  EXPECT_FALSE(Manager().GetInstallData());
  clock.Frames(2);
  AppsFlyerTrackerCallbacks::ReceivedConversionData.Raise("{\"af_sub1\"");
  AppsFlyerTrackerCallbacks::ReceivedLaunchData.Raise("[]");
  const AppsFlyerInstallData* install = Manager().GetInstallData();
  ASSERT_TRUE(install);
  EXPECT_EQ(install->CustomField1() + install->CustomField2(), "baron7");
  EXPECT_TRUE(install->IsFirstLaunch() && install->FromUserInvite());
  EXPECT_FALSE(Manager().GetLaunchData());
}

TEST_F(AppsFlyerManagerTest, AddsInvitingPlayerToLink) {
  Manager().Register();
  std::string link;
  AppsFlyerTrackerCallbacks::GeneratedTrackingLink.Add(nullptr, [&](const std::string& a_link) { link = a_link; });
  AppsFlyerManager::GenerateTrackingLink("Close Friend", "SMS", "", "baron", "7", "", "", "");
  clock.Frames(2);
  EXPECT_THAT(link, testing::HasSubstr("c=Close+Friend&af_channel=SMS&af_dp=&af_sub1=baron&af_sub2=7&"));
}

}  // namespace
}  // namespace qorv
