// Optional interfaces for the results and steps of a result block.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class CombatDisplayDataContainer;
class CombatEffectParticipant;
class TargetableInstance;

// Adjusts the effect before it starts.
class IPreEffectResult {
 public:
  virtual ~IPreEffectResult() = default;
  virtual void PreEffectExecute(CombatEffectParticipant& a_participant) = 0;
};

// Adds the data that detail screens display.
class IResultDisplayDataProvider {
 public:
  virtual ~IResultDisplayDataProvider() = default;
  virtual void PopulateDisplayData(CombatDisplayDataContainer& a_container) const = 0;
};

// Implemented by effects and results that grow with the number of power sources. GetScalableAmount returns the number
// of sources from which on they stay the same.
class IScalablePower {
 public:
  virtual ~IScalablePower() = default;
  virtual int32_t GetScalableAmount() const = 0;
};

// Displays the targets of a power before it is used.
class ITargetingResultDataPreview {
 public:
  virtual ~ITargetingResultDataPreview() = default;
  virtual void PreviewResultData(const std::vector<Ref<TargetableInstance>>& a_targets) = 0;
};

}  // namespace qorv
