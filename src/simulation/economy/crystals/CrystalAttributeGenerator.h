// Generates the attributes of a new crystal. Each attribute has a provider, which returns a fixed value or draws one
// from a table. The slot, faction, rarity and set are chosen first. The providers of the modifiers can then check the
// slot and the modifiers chosen so far. Only the game server generates crystals; the client requests them.
#pragma once

#include <string>
#include <vector>

#include "foundation/types/Describe.h"
#include "foundation/types/Enums.h"
#include "simulation/economy/rules/EventData.h"

namespace qorv {

class CrystalAttributeData;
namespace ServerShared {
class EventParticipant;
}

// a_participant must not be null for tables of slots and sets.
template <class T>
class ICrystalAttributeProvider : public Object {
  QORV_GENERIC(ICrystalAttributeProvider, Object, T)
  static void DescribeType(TypeBuilder<Self>& type) { type.Namespace("QorvSim.Common"); }

 public:
  virtual T SelectAttribute(ServerShared::EventParticipant* a_participant) = 0;
};

// Lists all values that a provider can return.
template <class T>
class ILootDataPopulator {
 public:
  virtual ~ILootDataPopulator() = default;
  virtual void PopulateLootList(std::vector<T>& a_list) const = 0;
};

template <class T>
class FixedCrystalAttributeProvider : public ICrystalAttributeProvider<T>, public ILootDataPopulator<T> {
  QORV_GENERIC(FixedCrystalAttributeProvider, ICrystalAttributeProvider<T>, T)
  static void DescribeType(TypeBuilder<Self>& type) {
    type.Namespace("QorvSim.Common");
    QORV_FIELDS(m_value);
  }

 public:
  explicit FixedCrystalAttributeProvider(T a_value = T()) : m_value(std::move(a_value)) {}
  T SelectAttribute(ServerShared::EventParticipant*) override { return m_value; }
  void PopulateLootList(std::vector<T>& a_list) const override { a_list.push_back(m_value); }
  T m_value;
};

class FixedSlotAttributeProvider final : public FixedCrystalAttributeProvider<int32_t> {
  QORV_TYPE(FixedSlotAttributeProvider, FixedCrystalAttributeProvider<int32_t>)
 public:
  using Super::Super;
};
class FixedSetIndexAttributeProvider final : public FixedCrystalAttributeProvider<int32_t> {
  QORV_TYPE(FixedSetIndexAttributeProvider, FixedCrystalAttributeProvider<int32_t>)
 public:
  using Super::Super;
};
class FixedFactionAttributeProvider final : public FixedCrystalAttributeProvider<Enums::FACTION> {
  QORV_TYPE(FixedFactionAttributeProvider, FixedCrystalAttributeProvider<Enums::FACTION>)
 public:
  using Super::Super;
};
class FixedRarityAttributeProvider final : public FixedCrystalAttributeProvider<Enums::RARITY> {
  QORV_TYPE(FixedRarityAttributeProvider, FixedCrystalAttributeProvider<Enums::RARITY>)
 public:
  using Super::Super;
};

template <class T>
class TableCrystalAttributeProvider : public ICrystalAttributeProvider<T> {
  QORV_GENERIC(TableCrystalAttributeProvider, ICrystalAttributeProvider<T>, T)
  static void DescribeType(TypeBuilder<Self>& type) {
    type.Namespace("QorvSim.Common");
    QORV_FIELDS(m_tableName);
  }

 public:
  explicit TableCrystalAttributeProvider(std::string a_tableName = {}) : m_tableName(std::move(a_tableName)) {}
  std::string m_tableName;
};

// Both return -1 if the table does not exist or no option is possible.
class SlotTableCrystalAttributeProvider final : public TableCrystalAttributeProvider<int32_t> {
  QORV_TYPE(SlotTableCrystalAttributeProvider, TableCrystalAttributeProvider<int32_t>)
 public:
  using Super::Super;
  int32_t SelectAttribute(ServerShared::EventParticipant* a_participant) override;
};
class SetIndexTableCrystalAttributeProvider final : public TableCrystalAttributeProvider<int32_t>,
                                                    public ILootDataPopulator<int32_t> {
  QORV_TYPE(SetIndexTableCrystalAttributeProvider, TableCrystalAttributeProvider<int32_t>)
 public:
  using Super::Super;
  int32_t SelectAttribute(ServerShared::EventParticipant* a_participant) override;
  void PopulateLootList(std::vector<int32_t>& a_list) const override;
};

// The tables of these two only exist on the server. Here they always return NONE and an empty name.
class RarityTableCrystalAttributeProvider final : public TableCrystalAttributeProvider<Enums::RARITY> {
  QORV_TYPE(RarityTableCrystalAttributeProvider, TableCrystalAttributeProvider<Enums::RARITY>)
 public:
  using Super::Super;
  Enums::RARITY SelectAttribute(ServerShared::EventParticipant*) override { return Enums::RARITY::NONE; }
};
class ModifierNameTableCrystalAttributeProvider final : public TableCrystalAttributeProvider<std::string> {
  QORV_TYPE(ModifierNameTableCrystalAttributeProvider, TableCrystalAttributeProvider<std::string>)
 public:
  using Super::Super;
  std::string SelectAttribute(ServerShared::EventParticipant*) override { return {}; }
};

class CrystalAttributeGenerator : public Object {
  QORV_TYPE(CrystalAttributeGenerator, Object)
 public:
  // Requires all six providers. Does not change a_participant.
  Ref<CrystalAttributeData> GenerateData(const ServerShared::EventParticipant& a_participant) const;
  std::vector<int32_t> GetAllPossibleSetIndexes() const;
  Enums::RARITY GetRarity() const { return RarityProvider->SelectAttribute(nullptr); }

  std::string DebugName;
  int32_t GeneratorID = 0;
  Ref<ICrystalAttributeProvider<int32_t>> SlotProvider;
  Ref<ICrystalAttributeProvider<Enums::FACTION>> FactionProvider;
  Ref<ICrystalAttributeProvider<Enums::RARITY>> RarityProvider;
  Ref<ICrystalAttributeProvider<int32_t>> SetIndexProvider;
  Ref<ICrystalAttributeProvider<std::string>> PrimaryModifierProvider;
  Ref<ICrystalAttributeProvider<std::string>> SecondaryModifierProvider;
};

// The slot of the crystal that is being generated.
class CrystalAttributeGeneratorSlotData : public ServerShared::EventData {
  QORV_TYPE(CrystalAttributeGeneratorSlotData, ServerShared::EventData)
 public:
  explicit CrystalAttributeGeneratorSlotData(int32_t a_slot = 0) : Slot(a_slot) {}
  int32_t Slot;
};

// The modifiers that the crystal being generated already has.
class CrystalPropertyModifierData : public ServerShared::EventData {
  QORV_TYPE(CrystalPropertyModifierData, ServerShared::EventData)
 public:
  struct CrystalPropertyModifierType {
    Enums::CrystalModifierCategory m_category;
    Enums::CrystalModifierType m_modifierType;
    Enums::CrystalModifierOperator m_operatorType;
    bool operator==(const CrystalPropertyModifierType&) const = default;
  };

  void AddType(CrystalPropertyModifierType a_type) { m_existingTypes.push_back(a_type); }
  bool ContainsType(const CrystalPropertyModifierType& a_type) const;

  std::vector<CrystalPropertyModifierType> m_existingTypes;
};

}  // namespace qorv
