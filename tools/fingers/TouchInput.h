// Simulates fingers on the display. Positions are in pixels from the upper left corner, as in screenshots.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "driver/screens/TouchTarget.h"

namespace qorv {

struct TouchInput {
  static void Tap(Vector2 a_at, float a_seconds = 0);
  static void Drag(Vector2 a_from, Vector2 a_to);
  static void Hold(Vector2 a_from, Vector2 a_to);  // like Drag, but the finger stays down until Release
  static void Release();
  // Moves two fingers in the centre of the display apart or together by a factor.
  static void Pinch(float a_factor);
  // Drags the ground until the tile is visible between the controls.
  static void ScrollTo(int32_t a_x, int32_t a_y);
  static void TapTile(int32_t a_x, int32_t a_y);
  // Presses the first target that fits the path, or the third one if it ends with " #2".
  static void Press(const std::vector<TouchTarget>& a_targets, std::string a_path, float a_seconds = 0);
  static void EraseText();
  // Presses `a_steps` random controls. During a fight, also deploys units now and then.
  static void TapAtRandom(uint32_t a_seed, int32_t a_steps);

  // Deploys a unit of the army, by its index, at a tile of the town.
  static void Deploy(size_t a_unit, int32_t a_x, int32_t a_y);
  // Deploys all units in turn until the fight is over.
  static void Fight(float a_longest, int32_t a_x, int32_t a_y);
};

}  // namespace qorv
