// The effects of a citizen's crystals in battle: modifiers of the citizen, its power and its spawned units, and set
// bonuses.
#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <utility>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CombatManager;
class CombatPower;
class CrystalInstance;
class CrystalModificationView;
class CrystalPropertyModification;
class CrystalPropertyModifier;
class CrystalSetResultHandler;
class ICombatPreloader;
class TargetableInstance;

class CrystalModificationContainer : public Object {
  QORV_TYPE(CrystalModificationContainer, Object)
 public:
  // Treats a_levelUpCrystal as if it had one more level. Used for previews.
  CrystalModificationContainer(std::span<const Ref<CrystalInstance>> a_crystals, int32_t a_ownerTemplateID,
                               CrystalInstance* a_levelUpCrystal);
  ~CrystalModificationContainer() override;

  void Init(CombatManager& a_combatManager);
  void CleanUp(CombatManager& a_combatManager);
  void ApplyToCombatPower(CombatPower& a_power);
  void ApplyToInstance(TargetableInstance& a_instance);
  void ApplyToSpawnedInstance(TargetableInstance& a_instance);
  void ApplyToContainerView(CrystalModificationView& a_view, Enums::CrystalModifierCategory a_category);
  void GatherPreloadStats(ICombatPreloader& a_preloader);

  // Both keep the order of insertion, which determines the order of random numbers and listeners.
  using Modifications = std::vector<std::pair<Enums::CrystalModifierType, Ref<CrystalPropertyModification>>>;
  std::vector<std::pair<Enums::CrystalModifierCategory, Modifications>> ModificationMap;
  std::vector<std::pair<int32_t, Ref<CrystalSetResultHandler>>> m_setHandlerMap;

 private:
  void AddCrystal(CrystalInstance& a_crystal, int32_t a_ownerTemplateID);
  void AddCrystalPropertyModifier(CrystalPropertyModifier* a_modifier);
  template <class Apply>
  void ForEach(Enums::CrystalModifierCategory a_category, Apply a_apply);
};

}  // namespace qorv
