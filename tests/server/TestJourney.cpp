#include "server/TestJourney.h"

#include "assets/AssetFactory.h"
#include "client/input/InputManager.h"
#include "client/start/QorvSimClient.h"
#include "engine/content/Content.h"
#include "engine/device/Network.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "engine/view/Camera.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "simulation/game/GameInstance.h"
#include "support/TestGameServer.h"

namespace qorv {

static constexpr float c_frame = 0.05f;
static constexpr float c_stride = 15;  // pixels in a frame, as a careful finger moves

TestJourney::TestJourney() {
  clock.SetUtc(now);
  Network::SetKind(NetworkKind::Local);
  Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
  Content::SetFolder("content");
  Display::SetSize(1136, 640);
  AssetFactory::Instance();
  Scenes::Load("MainMenu");
  Wait([] { return !QorvSimClient::HasInstance() || !QorvSimClient::Game()->Player; });
  Pass(5);
  // The newspaper, and whatever else greets the player.
  while (InputManager::Instance()->IsUIWithFocus()) {
    SeenScreen::PressBack();
    Pass(1);
  }
}

void TestJourney::Wait(const std::function<bool()>& a_waits) {
  TestGameServer::Frames(a_waits);
}
void TestJourney::Pass(float a_seconds) {
  TestGameServer::Pass(a_seconds);
}

void TestJourney::Tap(Vector2 a_at) {
  Drag(a_at, a_at);
}
void TestJourney::Drag(Vector2 a_from, Vector2 a_to) {
  Input::FingerDown(1, a_from);
  TestGameServer::Step(c_frame);
  const float steps = std::ceil((a_to - a_from).Magnitude() / c_stride);
  for (float i = 1; i <= steps; ++i) {
    Input::FingerMove(1, a_from + (a_to - a_from) * (i / steps));
    TestGameServer::Step(c_frame);
  }
  Input::FingerUp(1, a_to);
  TestGameServer::Step(c_frame);
  TestGameServer::Step(c_frame);
}

Vector2 TestJourney::PixelOf(Vector3 a_inWorld) {
  return Camera::Main()->WorldToPixel(a_inWorld).XY();
}

}  // namespace qorv
