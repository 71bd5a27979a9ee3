#include "client/town/TownLevelUpBehavior.h"

#include "analytics/attribution/AppsFlyerMarketing.h"
#include "assets/AssetCacher.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "services/chat/QorvChat.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/CitizenInstance.h"
#include "ui/base/Screens.h"
#include "ui/hud/HUDClickBarrier.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

QORV_DESCRIBE(TownLevelUpBehavior) {
  QORV_FIELDS(m_fireworksTIDs);
}

LogSubSystem& TownLevelUpBehavior::SubSys = LogSubSystem::Create("TownLevelUpBehavior", LogLevel::All);

void TownLevelUpBehavior::OnStarted() {
  Start(WaitForGameToInitialize());
}

Routine TownLevelUpBehavior::WaitForGameToInitialize() {
  co_await While([] { return !QorvSimClient::Instance() || !QorvSimClient::Instance()->GameInitialized; });
  co_await While([] { return TownClientManager::HasInstance() && TownClientManager::Instance()->IsLoadingTown(); });
  SubscribeToXP();
  if (TownClientManager* town = TownClientManager::Instance()) {
    town->OnPlayerReloadedEvent.Add(this, &Self::SubscribeToXP);
  }
}
void TownLevelUpBehavior::SubscribeToXP() {
  auto& changed = Current::PlayerTown()->Data->XP->Changed;
  changed.Remove(this, &Self::XPUpdated);  // avoids a second registration if it is still the same town
  changed.Add(this, &Self::XPUpdated);
}

void TownLevelUpBehavior::OnDestroyed() {
  s_instance = nullptr;
}

void TownLevelUpBehavior::XPUpdated(Experience& /*a_sender*/, const Experience::ChangedEventArgs& a_args) {
  const int32_t level = a_args.XP.Level();
  if (a_args.OldXP.Level() == level) return;
  QVClientMarketing* marketing = QVClientMarketing::Instance();
  if (auto* attribution = marketing ? marketing->GetMarketingObject<AppsFlyerMarketing>() : nullptr) {
    attribution->PostRichEvent("af_level_achieved", {{"af_level", std::to_string(level)}});
  }
  if (HUDClickBarrier::HasInstance() && HUDClickBarrier::Instance()->IsShown()) {
    HUDClickBarrier::Instance()->del_OnScreenHidden.Add(this, &Self::HandleTownLevelUp);
  } else {
    CelebrateTownLevelUp();
  }
}

void TownLevelUpBehavior::HandleTownLevelUp() {
  HUDClickBarrier::Get().del_OnScreenHidden.Remove(this, &Self::HandleTownLevelUp);
  CelebrateTownLevelUp();
}

bool TownLevelUpBehavior::LightFireworks() const {
  constexpr float c_seconds = 5;
  const GameInstance& game = *Current::Game();
  for (const Ref<CitizenInstance>& citizen : game.PlayerTown->ActiveCitizens()) {
    const SceneObject* node = citizen->AddedToWorld ? citizen->GetChatNode() : nullptr;
    if (!node) continue;
    citizen->StopMoving();
    if (m_fireworksTIDs.empty()) continue;
    const int32_t index = game.Random->NextInt(0, static_cast<int32_t>(m_fireworksTIDs.size()));
    SceneObject* firework = AssetCacher::Get().InstantiateSceneObject(m_fireworksTIDs[static_cast<size_t>(index)]);
    if (!firework) return false;
    firework->SetPosition(node->Position());
    Destroy(firework, c_seconds);
  }
  return true;
}

void TownLevelUpBehavior::CelebrateTownLevelUp() {
  if (!LightFireworks()) return;
  const GameInstance& game = *Current::Game();
  for (const Ref<BuildingTileOccupant>& building : game.CurrentTown->Data->Grid->GetBuildings(false)) {
    const BuildingInstance* instance = building->BuildingInstance();
    BuildingRenderBehavior* view = BuildingRenderBehavior::Of(instance);
    if (view && instance->Template()->IsDefenseBuilding()) view->CelebrateTownLevelUp();
  }
  const TownClientManager* manager = TownClientManager::Instance();
  TownHUDUI* hud = Screens::TownHUD();
  if (hud && manager && game.PlayerTown->TownLevel() == manager->m_minimumLevelForPvP) hud->UpdatePvPButtons();
  QorvChat::SendLevelUpMessage();
}

}  // namespace qorv
