#include "tests/ui/combat/TestCombatHud.h"

#include "engine/content/Content.h"
#include "engine/screen/Display.h"
#include "localisation/LocSettings.h"
#include "net/TimeUtility.h"
#include "ui/base/UIManager.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/ranks/RankSettings.h"

namespace qorv {

static CombatHUDUI* MakeHud() {
  Display::SetSize(1136, 640);
  const Ref<SceneObject> tree = Content::Load<SceneObject>("UI/Combat/CombatHUDUI");
  tree->SetActive(false);  // until scouting starts
  return SceneObject::Clone(*tree, &MainUICanvas::Instance()->OffsetTransform()->Owner())->Get<CombatHUDUI>();
}

TestCombatHud::TestCombatHud() : hud(MakeHud()), seen(hud) {
  UIManager::OnInstantiateUIPrefab = nullptr;  // from now on, screens are created from the content
  Set(*client, "m_uiSettings", Content::Load<QorvUISettings>("Settings/Screens"));
  Set(*client, "m_locSettings", Content::Load<LocSettings>("Settings/Texts"));
  Set(*client, "m_rankSettings", New<RankSettings>());
  Set(*flow, "m_combatHUD", Ref(hud));
  powers->Manifest = New<CombatPowerManifest>();
  fight.game->PlayerTown = fight.game->CurrentTown;
  Frames(1);
}

void TestCombatHud::TireArmy(int32_t a_price) {
  const auto kind = New<ExhaustionTemplate>();
  kind->m_templateID = 3;
  kind->m_unitResetCost = a_price;
  kindsOfExhaustion->Manifest = New<ExhaustionTemplateManager::ExhaustionTemplateManifest>();
  kindsOfExhaustion->Manifest->m_exhaustionTemplates = {kind};
  kindsOfExhaustion->Manifest->OnPostLoad();
  PlayerData& player = *fight.player;
  std::map<int32_t, int32_t> tired;
  for (const int32_t unit : player.Info->Army->m_occupantIDs) {
    if (unit > 0) tired[unit] = 1;
  }
  player.PlayerExhaustionData->SyncExhaustion({3, TimeUtility::Server() + TimeSpan::FromDays(1), tired});
  fight.location.TownArmyOverride = New<TownArmyExhaustionList>(player.Info->Army, 3, player);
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
