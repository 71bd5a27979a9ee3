// What fingers do: places are pixels from the upper left corner, as in the pictures.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "screens/Reach.h"

namespace qorv {

struct Hand {
  static void Tap(Vector2 a_at, float a_seconds = 0);
  static void Drag(Vector2 a_from, Vector2 a_to);
  static void Hold(Vector2 a_from, Vector2 a_to);  // the same, but the finger stays down until it is released
  static void Release();
  // Two fingers in the middle of the display, which go apart by a factor, or together. One takes the ground with it
  // until a tile is seen beside the controls.
  static void Pinch(float a_factor);
  static void Look(int32_t a_x, int32_t a_y);
  static void TapTile(int32_t a_x, int32_t a_y);
  // The first that fits, or with " #2" at the end the third.
  static void Press(const std::vector<Reach>& a_targets, std::string a_path, float a_seconds = 0);
  static void Erase();
  // Anything that can be pressed, so many times; in a fight now and then a unit.
  static void Wander(uint32_t a_seed, int32_t a_steps);

  // In a fight, to a tile of the town: one unit of the army, or all in turn until the end.
  static void Send(size_t a_unit, int32_t a_x, int32_t a_y);
  static void Fight(float a_longest, int32_t a_x, int32_t a_y);
};

}  // namespace qorv
