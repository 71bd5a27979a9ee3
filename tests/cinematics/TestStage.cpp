#include "tests/cinematics/TestStage.h"

#include "cinematics/timelines/ActionTimelineBehavior.h"
#include "engine/content/Content.h"
#include "engine/scene/SceneObject.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/ports/CinematicPort.h"
#include "tests/client/town/TestTownScene.h"
#include "tests/tutorial/Authored.h"
#include "ui/flow/QorvUICentralizer.h"

namespace qorv {

TestStage::TestStage() {
  SceneObject::Clone(*Content::Load<SceneObject>("Game/GameCamera"));
  Exchange::Start();
  SceneObject::New("Flow")->Add<QorvUICentralizer>();
  SceneObject::Clone(*Content::Load<SceneObject>("Game/Town"));
  WaitForTown();
  TownClientManager::Get().SetTownMode(TownMode::SupplyRun);
  TownInstance::LoadNewTown(game.Game(), TestTownScene::Foreign(32, 32));
  WaitForTown();
  Seconds(3);  // until the camera has arrived
  CinematicStage::CinematicCompleteEvent.Add(nullptr, [this](CinematicResponse) { ++ends; });
}
void TestStage::WaitForTown() {
  for (int frame = 0; frame < 300 && (frame == 0 || TownClientManager::Get().IsLoadingTown()); ++frame) {
    TestClock::Frames(1, 1 / 30.0f);
  }
}
TestStage::~TestStage() {
  CinematicStage::CinematicCompleteEvent.Clear();
}

void TestStage::Play(const std::string& a_keyFrames) {
  const int32_t id = ++m_lastSet;  // a new id each time, since loaded assets are cached
  AddToContent(id, Authored<ActionTimelineSet>(R"({"m_actionList": [{"m_sName": "PlayCinematic", "m_keyFrames": )" +
                                               a_keyFrames + "}]}"));
  constexpr int32_t c_stage = 616928224;
  stage = AssetFactory::Get().InstantiateComponent<QorvCinematicsStage>(c_stage);
  stage->ActionTimelineBehavior()->ResetDefaultSet(id);
  stage->DestroyOnComplete = true;
  stage->SetActorList({{1, "Hero"}, {3, "Friend"}, {7001, "Shield"}});
  stage->Initialize();
  stage->Play();
}

}  // namespace qorv
