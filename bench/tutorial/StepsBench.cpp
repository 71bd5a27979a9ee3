// Measures waiting tutorial steps, which search for their objects in each frame.
#include <benchmark/benchmark.h>

#include "driver/screens/ScreenGame.h"
#include "engine/content/ContentReader.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/json/Json.h"
#include "simulation/economy/rules/EventParticipant.h"
#include "simulation/economy/rules/RequirementList.h"
#include "tutorial/StatefulActionList.h"
#include "ui/base/MainUICanvas.h"

namespace qorv {
namespace {

// About as many objects as a town with its HUDs, screens and citizens.
SceneObject* Make5000Objects() {
  SceneObject* root = SceneObject::New("Root", &MainUICanvas::Instance()->OffsetTransform()->Owner());
  for (int screen = 0; screen < 100; ++screen) {
    SceneObject* parent = SceneObject::New("Screen" + std::to_string(screen), root);
    for (int i = 0; i < 49; ++i) {
      SceneObject* object = SceneObject::New("Part" + std::to_string(i), parent);
      if (i % 10 == 0) object->Add<Button>();
    }
  }
  return root;
}

void Poll20WaitingStepsAmong5000Objects(benchmark::State& a_state) {
  const ScreenGame game("content", "Trained");
  SceneObject* root = Make5000Objects();
  // Ten steps wait for a button by its name, ten for a type of screen.
  std::string steps;
  for (int i = 0; i < 20; ++i) {
    const std::string wait = i % 2 == 0 ? R"("ButtonListenAction", "m_objectNames": ["Menu/Later"])"
                                        : R"("ListenForAnyUITapAction", "m_panelType": "Slider")";
    steps += std::string(i > 0 ? ", " : "") +
             R"({"type": "StepSequenceAction", "m_steps": [{"m_stepActions": {"m_actions": [{"type": )" + wait +
             "}]}}]}";
  }
  const auto list = New<StatefulActionList>();
  ContentReader reader;
  reader.ReadFields(Json::Parse(R"({"m_operator": "OR", "m_actions": [)" + steps + "]}"), *list);
  reader.Finish();
  list->Start();
  for (auto _ : a_state) {
    if (list->CheckResult() != StatefulAction::InProgress) a_state.SkipWithError("A step has already ended.");
  }
  list->CleanUp();
  DestroyNow(root);
}
BENCHMARK(Poll20WaitingStepsAmong5000Objects)->Unit(benchmark::kMicrosecond);

// Ten conditions each of five kinds: closed screens, a missing object, and conditions that need no search.
void Test50ConditionsAmong5000Objects(benchmark::State& a_state) {
  const ScreenGame game("content", "Trained");
  SceneObject* root = Make5000Objects();
  std::string conditions;
  for (int i = 0; i < 50; ++i) {
    constexpr std::array c_kinds = {"FriendsPanelOpenReq", "OptionsPanelOpenReq", "DMOfferPanelActiveReq",
                                    "InPlayerTownReq", "PlayerCanLevelReq"};
    conditions += std::string(i > 0 ? ", " : "") + R"({"m_operator": "ROP_OR", "type": ")" +
                  c_kinds[static_cast<size_t>(i) % c_kinds.size()] + "\"}";
  }
  const auto list = New<ServerShared::RequirementList>();
  ContentReader reader;
  reader.ReadFields(Json::Parse(R"({"m_requirements": [)" + conditions + "]}"), *list);
  reader.Finish();
  ServerShared::EventParticipant nobody;
  for (auto _ : a_state) benchmark::DoNotOptimize(list->TestRequirement(nobody));
  DestroyNow(root);
}
BENCHMARK(Test50ConditionsAmong5000Objects)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
