// What the screens of crystals ask again and again.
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
class Sprite;
class Visual;

struct CrystalServices {
  static CrystalInventory* Inventory();  // of the player; may be none

  // How well the crystals of a unit suit it in the player's town: 0 to 1. It has five ratings, the last at 1 exactly.
  static float GetEfficiency(const CitizenData& a_citizen);
  static int32_t GetRating(float a_efficiency) { return static_cast<int32_t>(a_efficiency * 4); }
  static void ShowEfficiency(const Ref<Picture>& a_fill, float a_efficiency);

  // Without a sprite the picture is hidden.
  static void ShowSprite(const Ref<Picture>& a_picture, const Ref<Sprite>& a_sprite);
  // Its number, or the mark of the last one.
  static void ShowLevel(const Ref<Visual>& a_text, const CrystalInstance& a_crystal,
                        const Ref<LocalizationText>& a_maxText);
  static void Tint(const Ref<Visual>& a_visual, Color a_color);

  // New no longer. The server is told when it lies in that inventory, or a unit wears it.
  static void MarkAsViewed(CrystalInstance& a_crystal, const CrystalInventory* a_inventory);
  static void SayInventoryIsFull();
  static void UpdateSafeIndicators();                              // of the top bar
  static int32_t ResourceIcon(Enums::RTYPE a_type, bool a_small);  // template id
};

}  // namespace qorv
