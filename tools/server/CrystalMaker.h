// Crystals as the generators of the loot tables tell them. Clients only know what these may give.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CrystalAttributeData;
class GameEventParticipant;

struct CrystalMaker {
  static Ref<CrystalAttributeData> Make(int32_t a_generatorID,
                                        GameEventParticipant& a_event);  // none for an unknown one
  static Ref<CrystalAttributeData> Make(Enums::FACTION a_faction, Enums::RARITY a_rarity,
                                        GameEventParticipant& a_event);
};

}  // namespace qorv
