// The client's scene as far as boxes, notices and overlays need it: root canvas, settings, the focus of screens, all
// from the program's own content.
#pragma once

#include "engine/scene/SceneObject.h"
#include "support/TestClock.h"

namespace qorv {

class InputManager;
class MainUICanvas;
class QorvSimClient;

struct ClientScene {
  ClientScene();

  // A control below a screen; fails when it is not seen.
  static void Press(const Component& a_screen, const char* a_path);
  static std::string Text(const Component& a_screen, const char* a_path);  // empty when it is hidden

  TestClock clock;
  MainUICanvas* canvas;
  QorvSimClient* client;
  InputManager* input;
};

}  // namespace qorv
