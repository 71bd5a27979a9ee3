// Creates crystals by the generators of the loot tables. Clients only know the possible results.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CrystalAttributeData;
class GameEventParticipant;

struct CrystalMaker {
  static Ref<CrystalAttributeData> Make(int32_t a_generatorID,
                                        GameEventParticipant& a_event);  // null for an unknown generator
  static Ref<CrystalAttributeData> Make(Enums::FACTION a_faction, Enums::RARITY a_rarity,
                                        GameEventParticipant& a_event);
};

}  // namespace qorv
