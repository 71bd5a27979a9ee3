// What results and steps of a result block may offer beside their work.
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

// Tells the detail screens what it does.
class IResultDisplayDataProvider {
 public:
  virtual ~IResultDisplayDataProvider() = default;
  virtual void PopulateDisplayData(CombatDisplayDataContainer& a_container) const = 0;
};

// Grows with the sources of a power, up to that number of them.
class IScalablePower {
 public:
  virtual ~IScalablePower() = default;
  virtual int32_t GetScalableAmount() const = 0;
};

// Shows whom a power would reach before it is used.
class ITargetingResultDataPreview {
 public:
  virtual ~ITargetingResultDataPreview() = default;
  virtual void PreviewResultData(const std::vector<Ref<TargetableInstance>>& a_targets) = 0;
};

}  // namespace qorv
