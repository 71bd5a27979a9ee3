// Provides everything that depends on the level of the town.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "simulation/game/CoreManager.h"

namespace qorv {

class PlayerDeploymentZoneTemplate;
class TownDataTemplate;

// The asset with the levels.
class TownDataManifestContainer : public TemplateObject {
  QORV_TYPE(TownDataManifestContainer, TemplateObject)
 public:
  TownDataManifestContainer();
  ~TownDataManifestContainer() override;

  int32_t Version = 0;
  int32_t EventsUnlockLevel = 0;
  std::vector<Ref<TownDataTemplate>> TownDataTemplates;
  Ref<qorv::PlayerDeploymentZoneTemplate> PlayerDeploymentZoneTemplate;
};

class TownDataManager : public ManagerOf<TownDataManager> {
  QORV_TYPE(TownDataManager, CoreManager)
 public:
  static constexpr int32_t TOWN_DATA_MANIFEST_TID = 1988953658;
  static constexpr int32_t MAX_GOO = 10;  // maximum energy in a battle

  class TownDataManifest : public CoreManifest {
    QORV_TYPE(TownDataManifest, CoreManifest)
   public:
    TownDataManifest();
    ~TownDataManifest() override;
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();  // throws if a level occurs twice

    int32_t Version = 0;  // version of the layout of players' towns
    int32_t EventsUnlockLevel = 0;
    std::vector<Ref<TownDataTemplate>> TownDataTemplates;
    Ref<qorv::PlayerDeploymentZoneTemplate> PlayerDeploymentZoneTemplate;
    std::optional<std::map<int32_t, Ref<TownDataTemplate>>> TownDataDictionary;
  };

  TownDataManager();
  ~TownDataManager() override;
  void InitializeManager() override;

  TownDataTemplate* FindTownData(int32_t a_level) const;
  int32_t MaxTownLevel() const;
  int32_t MaxTowerSlots() const { return m_maxTowerSlots; }
  int32_t GetUnlockLevel(int32_t a_slotIdx) const;  // of a tower slot; -1: never unlocked
  // The buildings that levels unlock, by template id. GetFodderUnlockLevel returns -1 if no level unlocks the building.
  std::vector<int32_t> GetAvailableFodder(int32_t a_townLevel) const;
  std::vector<int32_t> GetAllFodder() const;
  int32_t GetFodderUnlockLevel(int32_t a_templateID) const;
  int32_t CurrentTownVersion() const { return m_towndataManifest ? m_towndataManifest->Version : 0; }
  int32_t EventsUnlockLevel() const { return m_towndataManifest ? m_towndataManifest->EventsUnlockLevel : 0; }
  PlayerDeploymentZoneTemplate* GetPlayerDeploymentZoneTemplate() const;

  Ref<TownDataManifest> m_towndataManifest;

 private:
  const std::vector<Ref<TownDataTemplate>>& Templates() const;

  int32_t m_maxTowerSlots = 0;
};

}  // namespace qorv
