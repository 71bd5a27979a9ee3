// The whole game on the real content, with a game server, as a player meets it: from his town on, by fingers.
#pragma once

#include <gtest/gtest.h>

#include "assets/AssetFactory.h"
#include "client/camera/QorvSimCamera.h"
#include "client/start/QorvSimClient.h"
#include "engine/content/Content.h"
#include "engine/device/Network.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Input.h"
#include "engine/view/Camera.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "server/LocalServer.h"
#include "simulation/game/GameInstance.h"
#include "support/TestGameServer.h"
#include "support/TestScreens.h"
#include "ui/base/LoadingScreen.h"
#include "ui/base/MainUICanvas.h"

namespace qorv {

struct Journey : testing::Test {
  const DateTime now = Clock::Utc();  // as the server has it
  TestClock clock;
  LocalServer server;

  explicit Journey(const LocalServer::Options& a_server = {}) : server(a_server) {
    clock.SetUtc(now);
    Network::SetKind(NetworkKind::Local);
    Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
    Content::SetFolder("content");
    AssetFactory::Instance();
    Scenes::Load("MainMenu");
    TestGameServer::Frames([] { return !QorvSimClient::HasInstance() || !QorvSimClient::Game()->Player; });
    TestGameServer::Pass(5);
  }

  static GameInstance& Game() { return *QorvSimClient::Game(); }
  // The one of that type that is open.
  template <class Screen>
  static TestScreen Seen() {
    return TestScreen(MainUICanvas::Instance()->Owner().GetInChildren<Screen>());
  }

  // Until nothing covers the game any more.
  template <class Test>
  static void Wait(Test a_waits) {
    TestGameServer::Frames(a_waits);
    TestGameServer::Frames([] { return !LoadingScreen::IsHidden(); });
    TestGameServer::Pass(4);  // the camera arrives
  }

  static Vector2 Pixel(Vector3 a_place) { return QorvSimCamera::MainCamera()->WorldToPixel(a_place).XY(); }
  static void Tap(Vector2 a_pixel) {
    Input::FingerDown(1, a_pixel);
    TestGameServer::Step(0.05f);
    Input::FingerUp(1, a_pixel);
    TestGameServer::Step(0.05f);
    TestGameServer::Step(0.05f);
  }
  // The finger takes the ground with it until that place is seen beside the controls.
  static void BringIntoView(Vector3 a_place) {
    constexpr Vector2 c_middle{568, 320};
    for (int i = 0; i < 10 && (Pixel(a_place) - c_middle).Magnitude() > 200; ++i) {
      const Vector2 way = c_middle - Pixel(a_place);
      const Vector2 step = way * std::min(1.0f, 150 / way.Magnitude());
      Input::FingerDown(1, c_middle);
      for (int part = 1; part <= 5; ++part) {
        TestGameServer::Step(1.0f / 30);
        Input::FingerMove(1, c_middle + step * (static_cast<float>(part) / 5));
      }
      TestGameServer::Step(0.2f);
      Input::FingerUp(1, c_middle + step);
      TestGameServer::Step(0.2f);
    }
  }
};

}  // namespace qorv
