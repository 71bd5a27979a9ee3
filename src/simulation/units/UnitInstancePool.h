// A pool of units and citizens, which are reused together with their allocated lists and paths. They all return to the
// pool at once, when no unit of the last battle or town is in the world any more.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class CitizenInstance;
class UnitInstance;

class UnitInstancePool {
 public:
  // Call once after start-up. If a_fill is true, creates a_capacity units and as many citizens.
  static void InitWithCapacity(int32_t a_capacity, bool a_fill);

  // Return an object in its initial state. The object that was returned to the pool last is reused first.
  static Ref<UnitInstance> PopUnit();
  static Ref<CitizenInstance> PopCitizen();
  static void ResetAndClearPool();

  static int32_t NewUnitCount();
  static int32_t UsedUnitCount();
  static int32_t NewCitizenCount();
  static int32_t UsedCitizenCount();
};

}  // namespace qorv
