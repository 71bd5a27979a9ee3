#include "platform/instances/ApplicationSettings.h"

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "net/PersistManager.h"
#include "net/QVWWW.h"
#include "platform/instances/CoreManagers.h"
#include "services/login/QorvLoginManager.h"
#include "tests/engine/content/ContentFiles.h"

namespace qorv {

TEST(ApplicationSettingsTest, FindsSettingsByPrefix) {
  ContentFiles files({{"resources/ReflectionFiles/ApplicationSettingsTypes.txt",
                       "BaseSettings\nPersistManager\nNobody\nBaseSettings\nQVWWWSettings\nAppsFlyerSettings"},
                      {"resources/BaseAppSettings.txt", "proj.PackageName = a=b \nAllowScreenTimeout=TRUE\n\nLone"},
                      {"resources/AppsFlyerSettings.txt", "key\nfalse\nlink"}});
  ApplicationSettings& settings = ApplicationSettings::Get();
  settings.Reload();
  EXPECT_EQ(settings.GetAllSettingsObjects().size(), 3U);
  EXPECT_EQ(settings.Item("proj.PackageName"), "a=b");
  EXPECT_TRUE(settings.GetValue<bool>("proj.AllowScreenTimeout"));
  EXPECT_EQ(settings.Item("proj.DeviceIDStrategy"), "Hardened");
  EXPECT_EQ(settings.Item("proj.AppsFlyer.SDKKey"), "key");  // the prefix ends at the last dot
  EXPECT_EQ(settings.Item("PackageName"), "");
  EXPECT_EQ(settings.GetValue<int32_t>("nowhere.Count"), 0);

  settings.SetValue("proj.PackageName", Value("other"));  // this setting is read-only
  EXPECT_EQ(settings.Item("proj.PackageName"), "a=b");
  settings.SetValue("QVWWW.AlwaysOffline", Value(true));
  EXPECT_TRUE(settings.GetValue<bool>("QVWWW.AlwaysOffline"));
  settings.Reload();
  EXPECT_FALSE(settings.GetValue<bool>("QVWWW.AlwaysOffline"));

  std::map<std::string, std::string> all;
  settings.PopulateDictionary(all);
  EXPECT_EQ(all["proj.Lone"], "");
  EXPECT_EQ(all["proj.AppsFlyer.Sandbox"], "False");
}

TEST(ApplicationSettingsTest, ConvertsTextsToRequestedType) {
  ContentFiles files({{"resources/ReflectionFiles/ApplicationSettingsTypes.txt", "BaseSettings\nQVWWWSettings"},
                      {"resources/BaseAppSettings.txt", "Share=-2.5\nLone"},
                      {"resources/QVWWW.txt", "30\nWiFiOnly"}});
  ApplicationSettings& settings = ApplicationSettings::Get();
  settings.Reload();
  EXPECT_EQ(settings.GetValue<int32_t>("QVWWW.Timeout"), 30);
  EXPECT_EQ(settings.GetValue<float>("proj.Share"), -2.5f);
  EXPECT_EQ(settings.GetValue<int32_t>("proj.Lone"), 0);
  EXPECT_EQ(settings.GetValue<PreferredNetwork>("QVWWW.Network"), PreferredNetwork::WiFiOnly);
  EXPECT_EQ(settings.GetValue<std::string>("QVWWW.Network"), "WiFiOnly");
}

TEST(CoreManagersTest, ReturnTheManagersOfTheGame) {
  Content::SetFolder("content");
  EXPECT_TRUE(CoreManagers::PersistManager());
  EXPECT_EQ(CoreManagers::PersistManager(), PersistManager::Instance());
  EXPECT_EQ(CoreManagers::LoginManager(), QorvLoginManager::Instance());
  EXPECT_TRUE(CoreManagers::CatalogManager() && CoreManagers::MailboxManager() && CoreManagers::UserManager());
  EXPECT_TRUE(CoreManagers::CustomerSupportManager() && CoreManagers::MarketingManager());
  EXPECT_TRUE(CoreManagers::AppsFlyerManager() && CoreManagers::FriendManager());
  EXPECT_FALSE(CoreManagers::PushNotificationManager() || CoreManagers::TapjoyManager());
}

}  // namespace qorv
