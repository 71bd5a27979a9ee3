// One crystal that the player owns: what it is, its level and who wears it.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class CitizenData;
class CostTableAddress;
class CrystalAttributeData;
class CrystalPropertyModifier;
class LocalizationText;
class LogSubSystem;
class QSJsonReader;

class CrystalInstance : public Object {
  QORV_TYPE(CrystalInstance, Object)
 public:
  static constexpr int32_t c_slotCount = 5;
  static LogSubSystem& SubSys;

  CrystalInstance();
  // New to the player.
  explicit CrystalInstance(Ref<CrystalAttributeData> a_attributes, int32_t a_startingLevel = 1);
  explicit CrystalInstance(QSJsonReader& a_reader);
  ~CrystalInstance() override;

  std::string PrimaryModifierName() const;
  bool IsNew() const;
  void SetIsNew(bool a_isNew);

  // --- Levels ---
  void LevelUp() { ++Level; }
  void LevelDown() { --Level; }
  bool GetCanUpgrade() const;
  bool IsMaxLevel() const { return !GetCanUpgrade(); }
  int32_t GetCurrencyCostToLevelUp() const;
  int32_t GetCurrencySellValue() const;
  const CostTableAddress* GetRemoveCostTableAddress() const;
  // The server decides whether it succeeds. Tells the amount of dust that it took.
  using UpgradeHandler = std::function<void(bool a_success, int32_t a_dustRequired)>;
  void RequestLevelUp(UpgradeHandler a_callback);

  // --- Modifiers ---
  int32_t MaxSecondaryModifierCount() const;
  int32_t ActiveSecondaryModifierCount() const;
  int32_t GetSecondaryUnlockLevel(int32_t a_index) const;  // 0 beyond the list
  bool HasValidPrimaryModifier() const;
  Ref<CrystalPropertyModifier> GetPrimaryPropertyModifier() const;
  Ref<CrystalPropertyModifier> GetNextLevelPrimaryPropertyModifier() const;
  bool HasSecondaryPropertyModifierAtIndex(int32_t a_index) const;
  bool IsSecondaryPropertyModiferValidAtIndex(int32_t a_index) const;
  std::string GetSecondaryPropertyModiferNameAtIndex(int32_t a_index) const;  // "<unknown>" where there is none
  Ref<CrystalPropertyModifier> GetSecondaryPropertyModifier(int32_t a_index) const;
  Ref<CrystalPropertyModifier> GetSecondaryPropertyModifierAtLevel(int32_t a_level) const;

  static LocalizationText* GetCrystalDisplayName(const CrystalAttributeData& a_attributes);  // of its set
  std::string ToString() const override;

  Ref<CrystalAttributeData> AttributeData;
  int32_t Level = 0;
  CitizenData* Owner = nullptr;  // who wears it, for the screens that show them
};

}  // namespace qorv
