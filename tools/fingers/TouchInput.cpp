#include "tools/fingers/TouchInput.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <random>

#include "client/start/QorvSimClient.h"
#include "driver/game/TestFingers.h"
#include "driver/screens/SeenScreen.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/UnitTemplate.h"
#include "tools/fingers/DisplayPrinter.h"
#include "tools/fingers/GameSession.h"
#include "ui/base/MainUICanvas.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"

namespace qorv {

namespace {

Vector2 FromTop(Vector2 a_at) {
  return {a_at.x, static_cast<float>(Display::Height()) - a_at.y};
}

void TapPixel(Vector2 a_at, float a_seconds) {
  if (a_seconds <= 0) return TestFingers::TapPixel(a_at);
  Input::FingerDown(1, a_at);
  GameSession::Pass(a_seconds);
  Input::FingerUp(1, a_at);
  GameSession::Pass(0.1f);
}

Vector3 Tile(int32_t a_x, int32_t a_y) {
  return GridData::GridToWorldCoordinatesCentered(a_x, a_y).ToVector();
}

const CombatHUDUI* Fighting() {
  const CombatHUDUI* hud = MainUICanvas::Instance()->Owner().GetInChildren<CombatHUDUI>();
  if (hud && !hud->GetBattleSquadPanel()->Entries().empty()) return hud;
  std::printf("no fight is running\n");
  return nullptr;
}

}  // namespace

void TouchInput::Tap(Vector2 a_at, float a_seconds) {
  TapPixel(FromTop(a_at), a_seconds);
}

void TouchInput::Drag(Vector2 a_from, Vector2 a_to) {
  TestFingers::Drag(FromTop(a_from), FromTop(a_to));
}

static Vector2 s_heldAt;
void TouchInput::Hold(Vector2 a_from, Vector2 a_to) {
  constexpr int c_steps = 20;
  const Vector2 from = FromTop(a_from);
  s_heldAt = FromTop(a_to);
  Input::FingerDown(1, from);
  for (int i = 0; i <= c_steps; ++i) {
    Input::FingerMove(1, from + (s_heldAt - from) * (static_cast<float>(i) / c_steps));
    GameSession::Pass(0.03f, 0.03f);
  }
}
void TouchInput::Release() {
  Input::FingerUp(1, s_heldAt);
  GameSession::Pass(0.1f);
}

void TouchInput::Pinch(float a_factor) {
  constexpr int c_steps = 15;
  const Vector2 middle = Vector2(static_cast<float>(Display::Width()), static_cast<float>(Display::Height())) * 0.5f;
  const float wide = middle.x * 0.5f;
  const float start = a_factor > 1 ? wide / a_factor : wide;
  const auto place = [&](int a_finger, float a_at) { return middle + Vector2(a_finger == 1 ? -a_at : a_at, 0); };
  for (const int finger : {1, 2}) Input::FingerDown(finger, place(finger, start));
  for (int i = 0; i <= c_steps; ++i) {
    const float at = start * std::pow(a_factor, static_cast<float>(i) / c_steps);
    for (const int finger : {1, 2}) Input::FingerMove(finger, place(finger, at));
    GameSession::Pass(0.03f, 0.03f);
  }
  for (const int finger : {1, 2}) Input::FingerUp(finger, place(finger, start * a_factor));
  GameSession::Pass(0.5f);
}

void TouchInput::ScrollTo(int32_t a_x, int32_t a_y) {
  TestFingers::BringIntoView(Tile(a_x, a_y));
}

void TouchInput::TapTile(int32_t a_x, int32_t a_y) {
  TestFingers::Tap(Tile(a_x, a_y));
}

void TouchInput::Press(const std::vector<TouchTarget>& a_targets, std::string a_path, float a_seconds) {
  int number = 0;
  if (const size_t hash = a_path.rfind(" #"); hash != a_path.npos) {
    number = std::atoi(a_path.c_str() + hash + 2);
    a_path.resize(hash);
  }
  for (const TouchTarget& target : a_targets) {
    if (!DisplayPrinter::Matches(DisplayPrinter::NameOf(target), a_path) || number-- > 0) continue;
    std::printf("pressed %s\n", DisplayPrinter::NameOf(target).c_str());
    return TapPixel(target.at, a_seconds);
  }
  std::printf("no control matches %s\n", a_path.c_str());
}

void TouchInput::EraseText() {
  constexpr int c_letters = 30;
  for (int i = 0; i < c_letters; ++i) {
    Input::KeyDown(KeyCode::Backspace);
    FrameLoop::Step(1.0f / 30);
    Input::KeyUp(KeyCode::Backspace);
  }
}

void TouchInput::TapAtRandom(uint32_t a_seed, int32_t a_steps) {
  std::mt19937 random(a_seed);
  const auto below = [&](size_t a_end) { return random() % a_end; };
  for (int32_t i = 0; i < a_steps; ++i) {
    std::vector<TouchTarget> targets = below(4) == 0 ? TouchTarget::World() : TouchTarget::Controls();
    std::erase_if(targets, [](const TouchTarget& a_target) { return !a_target.isUsable; });
    if (Current::Combat()->InCombat() && below(3) > 0) {
      Deploy(below(8), 14, 3);
    } else if (targets.empty() || below(8) == 0) {
      SeenScreen::PressBack();
    } else {
      const TouchTarget& target = targets[below(targets.size())];
      std::printf("%s\n", DisplayPrinter::NameOf(target).c_str());
      TapPixel(target.at, 0);
    }
    GameSession::Pass(0.5f * static_cast<float>(below(6)));
  }
}

void TouchInput::Deploy(size_t a_unit, int32_t a_x, int32_t a_y) {
  const CombatHUDUI* hud = Fighting();
  if (!hud) return;
  const BattleSquadPanel& army = *hud->GetBattleSquadPanel();
  const Ref<BattleSquadEntry> unit = army.Entries()[a_unit % army.Entries().size()];
  if (army.Selected() != unit) SeenScreen(&unit->Owner()).Press("Card");
  TapTile(a_x, a_y);
}

void TouchInput::Fight(float a_longest, int32_t a_x, int32_t a_y) {
  const CombatHUDUI* hud = Fighting();
  if (!hud) return;
  const CombatManager& combat = *Current::Combat();
  const BattleSquadPanel& army = *hud->GetBattleSquadPanel();
  ScrollTo(a_x, a_y);
  size_t sent = 0;
  constexpr float c_frame = 0.1f;
  for (float time = 0; combat.InCombat() && time < a_longest; time += c_frame) {
    const Ref<BattleSquadEntry> next = army.Entries()[sent % army.Entries().size()];
    if (next && hud->CanDeductEnergy(next->GetCitizenData()->Template()->DeploymentCost)) {
      const FixedValue before = combat.Goo;
      Deploy(sent, a_x, a_y);
      sent += combat.Goo < before ? 1 : 0;
    }
    GameSession::Pass(c_frame, c_frame);
  }
  DisplayPrinter::PrintState();
}

}  // namespace qorv
