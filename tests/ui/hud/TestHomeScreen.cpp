#include "tests/ui/hud/TestHomeScreen.h"

#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/player/PlayerData.h"
#include "tests/ui/flow/TestFlow.h"
#include "ui/base/MainUICanvas.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

TestHomeScreen::TestHomeScreen() {
  game.Player().Challenges->SetCrystalAccessGranted(true);
  bar().UpdateSAFEIndicators(false, false);
  auto* flow = SceneObject::New("Flow")->Add<QorvUICentralizer>();
  TestFlow::Set(*flow, "m_TownButtonsParentGO", Ref<SceneObject>(town.Top()->FindChild("Buttons")));
  TestFlow::Set(*flow, "m_notificationParent", Ref<SceneObject>(&game.Canvas().Owner()));
}

TestHomeScreen::~TestHomeScreen() {
  for (const TestScreen& screen : {top, town, bars}) DestroyNow(screen.Top());
  DestroyNow(&QorvUICentralizer::Get().Owner());
}

WorldRegionTownNameHUDUI& TestHomeScreen::bar() const {
  return WorldRegionTownNameHUDUI::Get();
}
TownHUDUI& TestHomeScreen::buttons() const {
  return TownHUDUI::Get();
}
ResourceHUD& TestHomeScreen::resources() const {
  return ResourceHUD::Get();
}
ResourceBarPanel& TestHomeScreen::gold() const {
  return *resources().m_mainGoldBar;
}

}  // namespace qorv
