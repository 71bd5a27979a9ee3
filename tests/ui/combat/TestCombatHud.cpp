#include "ui/combat/TestCombatHud.h"

#include "engine/content/Content.h"
#include "engine/screen/Display.h"
#include "localisation/LocSettings.h"
#include "ui/base/QorvPlatformMessageBox.h"
#include "ui/base/UIManager.h"
#include "ui/ranks/RankSettings.h"

namespace qorv {

static CombatHUDUI* MakeHud() {
  Display::SetSize(1136, 640);
  const Ref<SceneObject> tree = Content::Load<SceneObject>("UI/Combat/CombatHUDUI");
  tree->SetActive(false);  // until somebody is scouted
  return SceneObject::Clone(*tree, &MainUICanvas::Instance()->OffsetTransform()->Owner())->Get<CombatHUDUI>();
}

TestCombatHud::TestCombatHud() : hud(MakeHud()), seen(hud) {
  UIManager::OnInstantiateUIPrefab = nullptr;  // from here on screens are those of the content
  Set(*client, "m_uiSettings", Content::Load<QorvUISettings>("Settings/Screens"));
  Set(*client, "m_locSettings", Content::Load<LocSettings>("Settings/Texts"));
  Set(*client, "m_rankSettings", New<RankSettings>());
  Set(*flow, "m_combatHUD", Ref(hud));
  powers->Manifest = New<CombatPowerManifest>();
  fight.game->PlayerTown = fight.game->CurrentTown;
  Frames(1);
}

void TestCombatHud::Scout(Location::LOCATIONTYPE a_type) {
  fight.location.Type = a_type;
  Combat().SetLocation(fight.location);
  flow->InitEnergyBar();
  flow->CombatSelected(fight.location);
  Frames(1);
}

void TestCombatHud::Ticks(int a_count) {
  for (int tick = 0; tick < a_count; ++tick) {
    fight.Tick();
    Frames(1);
  }
}

TestScreen TestCombatHud::Box() {
  return TestScreen(MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>());
}

}  // namespace qorv
