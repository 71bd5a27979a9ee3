// Helpers that several screens for crystals share.
#pragma once

#include "engine/view/Color32.h"
#include "foundation/Ref.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CitizenData;
class CrystalInstance;
class CrystalInventory;
class LocalizationText;
class Picture;
class SceneObject;
class Sprite;
class Visual;

struct CrystalServices {
  static CrystalInventory* Inventory();  // of the player; may be null
  static bool HasReceivedCrystal();      // whether the player has ever received one

  // Returns how well the crystals of a unit suit it at the current level of the town, from 0 to 1. GetRating() converts
  // this to a rating from 0 to 4, where 4 requires exactly 1.
  static float GetEfficiency(const CitizenData& a_citizen);
  static int32_t GetRating(float a_efficiency) { return static_cast<int32_t>(a_efficiency * 4); }
  static void ShowEfficiency(const Ref<Picture>& a_fill, float a_efficiency);
  // Hides the bar if a_unit is null or the player has not received any crystals yet.
  static void ShowEfficiencyBar(const Ref<SceneObject>& a_bar, const Ref<Picture>& a_fill, const CitizenData* a_unit);

  // Hides the picture if a_sprite is null.
  static void ShowSprite(const Ref<Picture>& a_picture, const Ref<Sprite>& a_sprite);
  // Displays the level, or a_maxText at the highest level.
  static void ShowLevel(const Ref<Visual>& a_text, const CrystalInstance& a_crystal,
                        const Ref<LocalizationText>& a_maxText);
  static void Tint(const Ref<Visual>& a_visual, Color a_color);

  // Marks the crystal as no longer new. Notifies the server if it is in a_inventory or if a unit wears it.
  static void MarkAsViewed(CrystalInstance& a_crystal, const CrystalInventory* a_inventory);
  static void ShowInventoryFullMessage();
  static void UpdateSafeIndicators();                              // in the top bar
  static int32_t ResourceIcon(Enums::RTYPE a_type, bool a_small);  // template id
};

}  // namespace qorv
