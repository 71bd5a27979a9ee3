// Units and citizens that are used again from battle to battle, with their lists and paths already built. They come
// back all at once, when no unit of the last battle or town is alive any more.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class CitizenInstance;
class UnitInstance;

class UnitInstancePool {
 public:
  // Once after start-up. a_fill: with so many units and citizens that are ready.
  static void InitWithCapacity(int32_t a_capacity, bool a_fill);

  // As the last reset left them; the last one taken back comes first.
  static Ref<UnitInstance> PopUnit();
  static Ref<CitizenInstance> PopCitizen();
  static void ResetAndClearPool();

  static int32_t NewUnitCount();
  static int32_t UsedUnitCount();
  static int32_t NewCitizenCount();
  static int32_t UsedCitizenCount();
};

}  // namespace qorv
