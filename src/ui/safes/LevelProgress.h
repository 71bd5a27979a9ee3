// How far a unit or tower of the player is on its way to the next level, and the bar that shows it where rewards are
// handed out.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CitizenData;
class DefenseTowerUnitData;
class Label;
class Picture;

// Those parts of the bar that a screen has.
struct LevelProgressBar {
  Ref<Picture> fill;
  Ref<SceneObject> root;  // of the text
  Ref<Label> text;        // with CUR and MAX
  Ref<SceneObject> levelUpTag;
};

struct LevelProgress {
  static LevelProgress Of(const CitizenData& a_citizen);
  static LevelProgress Of(const DefenseTowerUnitData& a_tower);

  bool IsMaxed() const { return toLevel < 0; }
  // Of the bar. At the highest level that is what the player may hold all the same.
  int32_t Limit() const;
  float Share() const { return ShareOf(static_cast<float>(tokens)); }
  float ShareOf(float a_tokens) const;
  Color ColorOf(float a_share) const;

  void Show(const LevelProgressBar& a_bar) const;

  int32_t tokens = 0;
  int32_t toLevel = 0;  // below 0: it has the highest one
  Enums::RARITY rarity = Enums::RARITY::COMMON;
};

// The portrait of a unit or tower; nothing to be seen without a picture.
void ShowPortrait(const Ref<Picture>& a_image, int32_t a_spriteTID);

}  // namespace qorv
