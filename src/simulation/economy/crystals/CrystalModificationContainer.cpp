/*
 * Gathers the effects of a group of crystals and applies them on request. The constructor sorts
 * the modifiers into ModificationMap, by category and then by type, and creates one handler for
 * each known crystal set. The Apply methods each pass on the modifications of one category, while
 * Init, CleanUp and GatherPreloadStats concern the set handlers alone. The results are fixed at
 * construction, so a later change of crystals or levels needs a new container.
 */
#include "simulation/economy/crystals/CrystalModificationContainer.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalPropertyModification.h"
#include "simulation/economy/crystals/CrystalSetManager.h"
#include "simulation/economy/crystals/CrystalSetResultHandler.h"

namespace qorv {

using CrystalModifierCategory = Enums::CrystalModifierCategory;
using CrystalModifierType = Enums::CrystalModifierType;

QORV_DESCRIBE(CrystalModificationContainer) {}

// Returns the entry for the key. Adds it if it does not exist.
template <class Key, class T>
static T& Entry(std::vector<std::pair<Key, T>>& a_map, Key a_key) {
  // A linear search that keeps entries in the order they were added. The returned reference is
  // valid until the next entry is added to the same vector.
  const auto found = std::ranges::find(a_map, a_key, &std::pair<Key, T>::first);
  return found != a_map.end() ? found->second : a_map.emplace_back(a_key, T()).second;
}

// a_levelUpCrystal is counted one level higher, provided it is among a_crystals; null means no
// preview. Empty slots are skipped.
CrystalModificationContainer::CrystalModificationContainer(std::span<const Ref<CrystalInstance>> a_crystals,
                                                           int32_t a_ownerTemplateID,
                                                           CrystalInstance* a_levelUpCrystal) {
  // Lowers the level again after a preview, even after an exception.
  struct Preview {
    // Null for a crystal that is not previewed, which makes the destructor do nothing.
    CrystalInstance* crystal;
    ~Preview() {
      if (crystal) crystal->LevelDown();
    }
  };
  for (const Ref<CrystalInstance>& crystal : a_crystals) {
    if (!crystal) continue;
    // The guard exists before the level is raised and ends with this pass of the loop. A level 4
    // crystal is added as level 5 and is back at 4 before the next crystal is handled.
    const Preview preview{crystal.Get() == a_levelUpCrystal ? a_levelUpCrystal : nullptr};
    if (preview.crystal) preview.crystal->LevelUp();
    AddCrystal(*crystal, a_ownerTemplateID);
  }
}
CrystalModificationContainer::~CrystalModificationContainer() = default;

// Reads the level of the crystal several times, so a previewed level must stay raised for the
// whole call. It can also activate one more secondary modifier.
void CrystalModificationContainer::AddCrystal(CrystalInstance& a_crystal, int32_t a_ownerTemplateID) {
  AddCrystalPropertyModifier(a_crystal.GetPrimaryPropertyModifier().Get());
  for (int32_t i = 0; i < a_crystal.ActiveSecondaryModifierCount(); ++i) {
    // May be null when the level table unlocks more modifiers than the attributes name. The callee
    // skips it.
    AddCrystalPropertyModifier(a_crystal.GetSecondaryPropertyModifier(i).Get());
  }

  const int32_t set = a_crystal.AttributeData->SetIndex;
  const auto known = std::ranges::find(m_setHandlerMap, set, [](const auto& a_entry) { return a_entry.first; });
  if (known != m_setHandlerMap.end()) {
    // Three crystals of one set share one handler: the first creates it, and the other two each
    // raise the count here.
    ++known->second->SetPieceCount;
  } else if (const Ref<CrystalSetTemplate> kind{CrystalSetManager::Find(set)}) {
    // A set index without a template gets no handler, but the crystal's own modifiers have already
    // been added.
    m_setHandlerMap.emplace_back(set, New<CrystalSetResultHandler>(kind, a_ownerTemplateID));
  }
}

void CrystalModificationContainer::AddCrystalPropertyModifier(CrystalPropertyModifier* a_modifier) {
  // A modifier whose name was not found has no template and contributes nothing.
  if (!a_modifier || !a_modifier->Template()) return;
  Ref<CrystalPropertyModification>& modification =
      Entry(Entry(ModificationMap, a_modifier->Category()), a_modifier->ModifierType());
  // A newly added entry holds null. The first modifier of a category and type decides the value
  // type, and later ones of the same pair join the same modification.
  if (!modification) modification = CrystalPropertyModification::Create(a_modifier->GetValueType());
  modification->AddPropertyModifier(*a_modifier);
}

void CrystalModificationContainer::Init(CombatManager& a_combatManager) {
  for (const auto& [set, handler] : m_setHandlerMap) handler->Initialize(a_combatManager);
}

void CrystalModificationContainer::CleanUp(CombatManager& a_combatManager) {
  for (const auto& [set, handler] : m_setHandlerMap) handler->CleanUp(a_combatManager);
}

// Visits the modifications of one category in the order in which their types were first added. A
// category without modifiers results in no calls. The entries can be dereferenced because
// AddCrystalPropertyModifier fills them as it adds them.
template <class Apply>
void CrystalModificationContainer::ForEach(CrystalModifierCategory a_category, Apply a_apply) {
  for (const auto& [category, modifications] : ModificationMap) {
    if (category != a_category) continue;
    for (const auto& [type, modification] : modifications) a_apply(*modification, type);
  }
}

void CrystalModificationContainer::ApplyToCombatPower(CombatPower& a_power) {
  ForEach(CrystalModifierCategory::CombatPower,
          [&](CrystalPropertyModification& a_modification, CrystalModifierType a_type) {
            a_modification.ApplyToCombatPower(&a_power, a_type);
          });
}

void CrystalModificationContainer::ApplyToInstance(TargetableInstance& a_instance) {
  ForEach(CrystalModifierCategory::Instance,
          [&](CrystalPropertyModification& a_modification, CrystalModifierType a_type) {
            a_modification.ApplyToInstance(a_instance, a_type);
          });
}

// Calls the same method as ApplyToInstance but for the Spawn category, so neither of the two
// covers the modifiers of the other.
void CrystalModificationContainer::ApplyToSpawnedInstance(TargetableInstance& a_instance) {
  ForEach(CrystalModifierCategory::Spawn, [&](CrystalPropertyModification& a_modification, CrystalModifierType a_type) {
    a_modification.ApplyToInstance(a_instance, a_type);
  });
}

// The caller chooses the category here, so showing several of them takes one call for each.
void CrystalModificationContainer::ApplyToContainerView(CrystalModificationView& a_view,
                                                        CrystalModifierCategory a_category) {
  ForEach(a_category, [&](CrystalPropertyModification& a_modification, CrystalModifierType a_type) {
    a_modification.ApplyToContainerView(a_view, a_type);
  });
}

void CrystalModificationContainer::GatherPreloadStats(ICombatPreloader& a_preloader) {
  for (const auto& [set, handler] : m_setHandlerMap) handler->GatherPreloadStats(a_preloader);
}

}  // namespace qorv
