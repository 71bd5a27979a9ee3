// Rates the crystals of a citizen by comparing them with an ideal score for the levels of the citizen and the town.
#pragma once

#include <vector>

#include "foundation/math/FixedValue.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class CitizenData;
class LogSubSystem;

// The asset with the ideal scores.
class CrystalScoreTableContainer : public TemplateObject {
  QORV_TYPE(CrystalScoreTableContainer, TemplateObject)
 public:
  class CrystalScoreRowContainer : public Object {
    QORV_TYPE(CrystalScoreRowContainer, Object)
   public:
    std::vector<FixedValue> m_row;
  };
  std::vector<Ref<CrystalScoreRowContainer>> m_table;
};

class CrystalScoreManager : public ManagerOf<CrystalScoreManager> {
  QORV_TYPE(CrystalScoreManager, CoreManager)
 public:
  static constexpr int32_t CRYSTAL_SCORE_TABLE_TID = 1775786877;

  class CrystalScoreTable : public CoreManifest {
    QORV_TYPE(CrystalScoreTable, CoreManifest)
   public:
    static LogSubSystem& SubSys;
    using Table = std::vector<std::vector<FixedValue>>;

    bool InitFromAsset(TemplateObject* a_asset) override;
    // Returns false if the table has no score for these levels.
    bool GetIdealCrystalScore(const CitizenData& a_citizen, int32_t a_townLevel, FixedValue& a_score) const;
    // Maps the levels of rarer citizens to the highest levels of common citizens. Returns -1 if the citizen's template
    // or the levels of its rarity are unknown.
    static int32_t GetRarityAdjustedLevel(const CitizenData& a_citizen);
    const Table& TableData() const { return m_table; }

    Table m_table;  // by rarity-adjusted level, then by town level
  };

  CrystalScoreManager();
  ~CrystalScoreManager() override;
  void InitializeManager() override;

  FixedValue CalculateCrystalEfficiency(const CitizenData& a_citizen, int32_t a_townLevel) const;  // 0 to 1

  Ref<CrystalScoreTable> m_table;
};

}  // namespace qorv
