// Measures the start conditions of the lessons, which the game tests in the player's town.
#include <benchmark/benchmark.h>

#include "assets/AssetFactory.h"
#include "client/start/QorvSimClient.h"
#include "driver/TestClock.h"
#include "driver/servers/LocalServer.h"
#include "driver/servers/TestGameServer.h"
#include "engine/content/Content.h"
#include "engine/device/Network.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Display.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "tutorial/TutorialSequence.h"

namespace qorv {
namespace {

// Tests all lessons at once; the game tests one per frame.
void TestConditionsOfAllLessons(benchmark::State& a_state) {
  // The server and the clock come first because the scene loaded below starts the game, which
  // needs them in place. As locals they last until the benchmark ends.
  const LocalServer server;
  TestClock clock;
  Network::SetKind(NetworkKind::Local);
  Display::SetSize(1136, 640);
  Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
  Content::SetFolder("content");
  AssetFactory::Instance();
  Scenes::Load("MainMenu");
  // The condition is true while the client or the player is missing, so the lessons are not
  // touched before both exist.
  TestGameServer::Frames([] { return !QorvSimClient::HasInstance() || !Current::Player(); });
  TestGameServer::Pass(5);

  std::vector<Ref<TutorialSequence>> lessons;
  for (const auto& [id, file] : Content::Ids()) {
    if (!file.starts_with("Tutorials/Lessons/")) continue;
    // Load takes the path without its extension: Tutorials/Lessons/A.json becomes
    // Tutorials/Lessons/A.
    lessons.push_back(Content::Load<TutorialSequence>(file.substr(0, file.rfind('.'))));
  }
  // Without this check, an empty list would report the time of a loop that does nothing.
  if (lessons.empty()) a_state.SkipWithError("The content has no lessons.");
  for (auto _ : a_state) {
    for (const Ref<TutorialSequence>& lesson : lessons) {
      // A lesson whose conditions hold is started by the test itself. It is reset at once, so that
      // the next pass tests it again, and that reset counts towards the measured time.
      if (lesson->StartTutorial()) lesson->Reset();
    }
  }
}
BENCHMARK(TestConditionsOfAllLessons)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
