// Tells how well a citizen is equipped for the level of the town.
#pragma once

#include <vector>

#include "foundation/math/FixedValue.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class CitizenData;
class LogSubSystem;

// The authored asset.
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
    // False when the table has none.
    bool GetIdealCrystalScore(const CitizenData& a_citizen, int32_t a_townLevel, FixedValue& a_score) const;
    // The levels of rarer citizens are the upper ones of common citizens; -1 for a rarity without levels.
    static int32_t GetRarityAdjustedLevel(const CitizenData& a_citizen);
    const Table& TableData() const { return m_table; }

    Table m_table;  // by that level, then by the town's
  };

  CrystalScoreManager();
  ~CrystalScoreManager() override;
  void InitializeManager() override;

  FixedValue CalculateCrystalEfficiency(const CitizenData& a_citizen, int32_t a_townLevel) const;  // 0 to 1

  Ref<CrystalScoreTable> m_table;
};

}  // namespace qorv
