// How many buildings of one kind the player may place, and in which appearances.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/CutToInt32.h"

namespace qorv {

class QSJsonReader;

// The limit starts at 0. IncreaseMaxInstanceCount can only be used to raise it, while the
// SetLegacy methods replace the stored values without any check.
class PlayerTownBuildingData : public Object {
  QORV_TYPE(PlayerTownBuildingData, Object)
 public:
  PlayerTownBuildingData() = default;
  explicit PlayerTownBuildingData(int32_t a_buildingTemplateId) : m_buildingTemplateId(a_buildingTemplateId) {}
  explicit PlayerTownBuildingData(QSJsonReader& a_reader);

  int32_t BuildingTempalteID() const { return m_buildingTemplateId; }
  int32_t MaxInstances() const { return m_maxInstances; }
  void SetLegacyTemplateID(int32_t a_value) { m_buildingTemplateId = a_value; }
  void SetLegacyMaxInstances(int32_t a_value) { m_maxInstances = a_value; }
  void SetLegacyUnlockedAppearances(std::vector<int32_t> a_value) { m_unlockedAppearances = std::move(a_value); }

  // A negative modifier counts as 0, so a limit of 3 stays 3 with a modifier of -2. The sum is
  // formed in 64 bits, so it cannot overflow before CutToInt32 brings it back to 32 bits.
  void IncreaseMaxInstanceCount(int32_t a_modifier) {
    m_maxInstances = CutToInt32(int64_t{m_maxInstances} + std::max(0, a_modifier));
  }
  bool IsAppearanceUnlocked(int32_t a_appearanceTemplateID) const;
  void UnlockAppearance(int32_t a_appearanceTemplateID);
  const std::vector<int32_t>& GetUnlockedAppearances() const { return m_unlockedAppearances; }

 private:
  // The kind of building that the limit and the appearances apply to.
  int32_t m_buildingTemplateId = 0;
  int32_t m_maxInstances = 0;
  std::vector<int32_t> m_unlockedAppearances;  // in the order in which they were unlocked
};

}  // namespace qorv
