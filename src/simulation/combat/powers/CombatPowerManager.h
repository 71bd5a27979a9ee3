// Loads all combat powers at start-up and finds them by template id.
#pragma once

#include <unordered_map>
#include <vector>

#include "simulation/game/CoreManager.h"

namespace qorv {

class CombatPowerTemplate;

// The authored asset that contains all combat powers.
class CombatPowerManifestContainer : public TemplateObject {
  QORV_TYPE(CombatPowerManifestContainer, TemplateObject)
 public:
  CombatPowerManifestContainer();
  ~CombatPowerManifestContainer() override;
  std::vector<Ref<CombatPowerTemplate>> CombatPowerTemplates;
};

class CombatPowerManifest : public CoreManifest {
  QORV_TYPE(CombatPowerManifest, CoreManifest)
 public:
  CombatPowerManifest();
  ~CombatPowerManifest() override;

  bool InitFromAsset(TemplateObject* a_asset) override;
  void OnPostLoad();
  Ref<CombatPowerTemplate> Find(int32_t a_templateID);

  std::vector<Ref<CombatPowerTemplate>> CombatPowerTemplates;
  // Built after loading. If several templates have the same id, the last one counts.
  std::unordered_map<int32_t, Ref<CombatPowerTemplate>> CombatPowerDictionary;
};

class CombatPowerManager : public ManagerOf<CombatPowerManager> {
  QORV_TYPE(CombatPowerManager, CoreManager)
 public:
  static constexpr int32_t COMBAT_POWER_MANIFEST_TID = 1576535230;

  CombatPowerManager();
  ~CombatPowerManager() override;

  void InitializeManager() override;
  Ref<CombatPowerTemplate> FindActivePower(int32_t a_templateID) const;  // may be null

  Ref<CombatPowerManifest> Manifest;
};

}  // namespace qorv
