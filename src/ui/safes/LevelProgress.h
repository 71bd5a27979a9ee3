// The progress of one of the player's units or towers towards its next level, counted in tokens, and the progress bar
// for it.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CitizenData;
class DefenseTowerUnitData;
class Picture;
class Visual;

// The parts of the progress bar. Each of them may be null.
struct LevelProgressBar {
  Ref<Picture> fill;
  Ref<SceneObject> root;  // shown together with the text
  Ref<Visual> text;       // with the placeholders CUR and MAX
  Ref<SceneObject> levelUpTag;
};

struct LevelProgress {
  static LevelProgress Of(const CitizenData& a_citizen);
  static LevelProgress Of(const DefenseTowerUnitData& a_tower);

  bool IsMaxed() const { return toLevel < 0; }
  // Returns the maximum of the bar: the tokens needed for the next level or, at the highest level, the most tokens that
  // the player can hold.
  int32_t Limit() const;
  float Share() const { return ShareOf(static_cast<float>(tokens)); }
  float ShareOf(float a_tokens) const;
  Color ColorOf(float a_share) const;

  void Show(const LevelProgressBar& a_bar) const;

  int32_t tokens = 0;
  int32_t toLevel = 0;  // negative at the highest level
  Enums::RARITY rarity = Enums::RARITY::COMMON;
};

// Shows the portrait of a unit or tower. Makes a_image transparent if there is no such sprite.
void ShowPortrait(const Ref<Picture>& a_image, int32_t a_spriteTID);

}  // namespace qorv
