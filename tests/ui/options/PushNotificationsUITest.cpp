#include "ui/options/PushNotificationsUI.h"

#include <gmock/gmock.h>

#include "analytics/notices/QorvPushNotificationDataManager.h"
#include "engine/device/Device.h"
#include "engine/ports/NotificationPort.h"
#include "engine/screen/Toggle.h"
#include "engine/storage/Preferences.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct PushNotificationsUITest : testing::Test {
  const NotificationPort::Installation shown{NotificationPort::None()};  // otherwise the options hide the button
  TestGame game{"Trained"};
  PlayerInfoData& info = *game.Player().Info;
  TestScreen screen{static_cast<Component*>(nullptr)};

  PushNotificationsUITest() {
    CoreManager::Ensure<QorvPushNotificationDataManager>();
    info.PNFilters = {"Guild", "Of older days"};
    const TestScreen options = game.Open("OptionsView");
    game.Settle();
    options.Press("Reminders");
    game.Settle();
    screen = TestScreen(options.Top()->GetInChildren<PushNotificationsUI>());
  }
  static std::string Row(int a_index) { return "Rows/" + std::to_string(a_index) + "/On"; }
  std::string States() const {
    std::string states;
    for (const Toggle* toggle : screen.Top()->GetAllInChildren<Toggle>()) states += toggle->On() ? '1' : '0';
    return states;
  }
  static size_t Told() {
    const auto& actions = ServerActionManager::Get().WaitingActions();
    return std::ranges::count_if(actions, [](const auto& a) { return As<UpdatePNFilters>(a.Get()) != nullptr; });
  }
};

TEST_F(PushNotificationsUITest, TogglesEachCategoryAndAll) {
  EXPECT_EQ(States(), "01110") << "all, then the categories";
  screen.Press("All/On");
  EXPECT_EQ(States(), "11111");
  screen.Press("Rows/PNSectionUI(Clone)/On");
  EXPECT_EQ(States(), "00111");
  screen.Press("Close");
  game.Settle();
  EXPECT_THAT(info.PNFilters, ElementsAre("Safes"));
  EXPECT_EQ(Told(), 1U);
}

TEST_F(PushNotificationsUITest, SavesNothingWithoutChanges) {
  const Ref<SceneObject> page = screen.Top();
  game.PressBack();
  game.Settle();
  EXPECT_FALSE(page);
  EXPECT_THAT(info.PNFilters, ElementsAre("Guild", "Of older days"));
  EXPECT_EQ(Told(), 0U);
}

TEST_F(PushNotificationsUITest, OffersDeviceSettingsOnce) {
  Preferences::Set("QorvPNDeclined", 0);
  screen.Press("All/On");
  screen.Press("All/On");
  EXPECT_EQ(States(), "00000");
  screen.Press("Close");
  game.Settle();
  EXPECT_EQ(Preferences::Get("QorvPNDeclined", 0), 1);
  const TestScreen popup(game.Canvas().Owner().GetInChildren<EnablePNPopupUI>());
  popup.Press("Settings");
  game.Settle();
  EXPECT_FALSE(game.Canvas().Owner().GetInChildren<EnablePNPopupUI>());
  EXPECT_EQ(Device::Actions().back().kind, DeviceAction::OpenSettings);
}

}  // namespace
}  // namespace qorv
