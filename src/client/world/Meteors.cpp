#include "client/world/Meteors.h"

#include "client/world/MeteorStrike.h"
#include "engine/scene/SceneObject.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/safes/MeteorResetPopup.h"

namespace qorv {

bool Meteors::MustWait() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  return !LoadingScreen::IsHidden() || (canvas && canvas->Owner().GetInChildren<MeteorResetPopup>());
}

std::vector<Ref<MapPOIData>> Meteors::Active() {
  constexpr int32_t c_controller = WorldMapManager::METEOR_POI_CONTROLLER_ID;
  std::vector<Ref<MapPOIData>> points;
  const PlayerInstance* player = Current::Player();
  const PeriodicPOIControllerTemplate* controller = WorldMapManager::Get().GetPeriodicPOIController(c_controller);
  if (!player || !player->Map || !controller || !player->Data->Challenges->m_limitedTimePOIData) return points;
  const auto* states = player->Data->Challenges->m_limitedTimePOIData->GetActivePOIsForController(c_controller);
  if (!states) return points;
  for (const auto& [id, state] : *states) {
    MapPOIData* point = player->Map->GetPOI(id);
    if (state->IsActive(*controller) && point && point->Template()) points.emplace_back(point);
  }
  return points;
}

bool Meteors::AreDue() {
  const PlayerData* player = PlayerData::Current();
  const LimitedTimePOIData* points = player ? player->Challenges->m_limitedTimePOIData.Get() : nullptr;
  return points && points->IsOverdue(WorldMapManager::METEOR_POI_CONTROLLER_ID);
}

void Meteors::Clear(std::vector<Ref<MeteorStrike>>& a_strikes) {
  for (const Ref<MeteorStrike>& strike : std::exchange(a_strikes, {})) {
    if (strike) Destroy(&strike->Owner());
  }
}

}  // namespace qorv
