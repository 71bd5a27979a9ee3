#include "tests/client/town/TestTownScene.h"

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/screen/Display.h"
#include "server/battle/Battle.h"
#include "server/battle/PlayerRecord.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/grid/GridData.h"
#include "storage/LocalData.h"

namespace qorv {

TestTownScene::TestTownScene(const char* a_player) {
  Display::SetSize(1136, 640);
  Battle::StartManagers("content");
  SceneObject* root = SceneObject::New("Client");
  root->SetActive(false);
  client = root->Add<QorvSimClient>();
  client->GameInitialized = true;
  client->PlayerDataContainer = ReadPlayer("content", a_player);
  client->LocalDataContainer = New<LocalData>();
  SceneObject::Clone(*Content::Load<SceneObject>("Game/Input"));
  SceneObject::Clone(*Content::Load<SceneObject>("Game/GameCamera"));
  root->SetActive(true);
  Exchange::Start();
  Frames(1);
  manager = SceneObject::Clone(*Content::Load<SceneObject>("Game/Town"))->Get<TownClientManager>();
}
TestTownScene::~TestTownScene() = default;

void TestTownScene::Load() {
  int frames = 0;
  while (manager->IsLoadingTown() && ++frames < 300) Frames(1);
  EXPECT_FALSE(manager->IsLoadingTown());
}

Ref<TownData> TestTownScene::Foreign(int32_t a_rows, int32_t a_columns, Enums::ENVITYPE a_land) {
  const Ref<TownData> town = New<TownData>(a_rows, a_columns, false);
  town->TownName = "Elsewhere";
  town->Environment = a_land;
  town->Grid = New<GridData>();
  return town;
}

}  // namespace qorv
