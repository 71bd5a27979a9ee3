#include "tests/client/world/TestMapScene.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "client/world/WorldMap.h"
#include "engine/content/Content.h"
#include "foundation/types/TypeInfo.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/MapActions.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"

namespace qorv {

TestMapScene::TestMapScene() : map(MakeMap()) {
  Load();
  for (int frames = 0; !map.WorldMapObject() && frames < 100; ++frames) Frames(1);
  EXPECT_TRUE(map.WorldMapObject());
}
TestMapScene::~TestMapScene() = default;

WorldMapClientManager& TestMapScene::MakeMap() {
  const auto set = [&](const char* a_field, const Value& a_settings) {
    QorvSimClient::StaticType().FindField(a_field)->Set(client, a_settings);
  };
  set("m_uiSettings", Value(Content::Load<QorvUISettings>("Settings/Screens")));
  set("m_gameDataContainer", Value(Content::Load<GameDataContainer>("Settings/GameData")));
  for (const char* part : {"Looks/Tints", "UI/Base/MainUICanvas"}) {
    SceneObject::Clone(*Content::Load<SceneObject>(part));
  }
  return *SceneObject::Clone(*Content::Load<SceneObject>("Game/WorldMap"))->Get<WorldMapClientManager>();
}

WorldMapInstance& TestMapScene::Points() const {
  return *Game().Player->Map;
}
RegionData& TestMapScene::Meadows() const {
  return *Points().GetRegion(1);
}
MapPOIData& TestMapScene::Point(int32_t a_id) const {
  return *Points().GetPOI(a_id);
}
MapPOITemplate& TestMapScene::Kind(int32_t a_id) {
  return *WorldMapManager::Get().GetPOITemplate(a_id);
}

bool TestMapScene::AnswerPeriodicPoints(const Value& a_states) {
  bool isAsked = false;
  const std::vector<Ref<ServerAction>> waiting = ServerActionManager::Get().WaitingActions();
  for (const Ref<ServerAction>& action : waiting) {
    if (!As<UpdatePeriodicPOIStateAction>(action) || !action->OnActionProcessed) continue;
    const auto processed = std::exchange(action->OnActionProcessed, nullptr);
    processed(*action, a_states);
    isAsked = true;
  }
  return isAsked;
}
int TestMapScene::CountSent(const TypeInfo& a_kind) {
  return static_cast<int>(std::ranges::count_if(ServerActionManager::Get().WaitingActions(),
                                                [&](const auto& action) { return &action->Type() == &a_kind; }));
}

void TestMapScene::OpenWorld() {
  map.OpenWorldMap(true);
  for (int frames = 0; map.LoadingMap && frames < 100; ++frames) {
    AnswerPeriodicPoints();
    Frames(1);
  }
  EXPECT_EQ(map.WorldMapState(), WORLDMAP_STATE::OPEN_WORLD);
}
void TestMapScene::OpenRegion() {
  map.SetupRegionMap(&Meadows(), nullptr);
  for (int frames = 0; map.LoadingMap && frames < 100; ++frames) Frames(1);
  EXPECT_EQ(map.WorldMapState(), WORLDMAP_STATE::OPEN_REGION);
}

void TestMapScene::LetMeteorFall(int32_t a_poiID) {
  const auto controller = New<PeriodicPOIControllerData>();
  controller->m_activePOIs = {{a_poiID, New<PeriodicPOIActiveState>()}};
  Game().Player->Data->Challenges->m_limitedTimePOIData->SetPeriodicPOIControllerState(
      {{WorldMapManager::METEOR_POI_CONTROLLER_ID, controller}});
  Points().PeriodicPOIAdded(a_poiID, true);
}

}  // namespace qorv
