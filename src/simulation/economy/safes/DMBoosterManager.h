// The boosters that offers advertise: a unit, a tower, an artifact or a mystery booster.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "foundation/types/Enums.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class LocalizationText;

class DMBoosterTemplate : public Object {
  QORV_TYPE(DMBoosterTemplate, Object)
 public:
  enum class BoosterType : int32_t { Unit, Tower, Artifact, Mystery };

  DMBoosterTemplate();
  ~DMBoosterTemplate() override;

  int32_t m_templateID = 0;
  int32_t m_prefabID = 0;  // template id of the unit or tower; -1: none
  bool m_prefabIsUnit = false;
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
  std::string m_offerId;
  BoosterType m_type = BoosterType::Unit;
  bool m_earlyAccess = false;
  Ref<LocalizationText> m_title;
  std::vector<Ref<LocalizationText>> m_bulletPts;
};
QORV_ENUM(DMBoosterTemplate::BoosterType)

// The asset with the boosters.
class DMBoosterManifestContainer : public TemplateObject {
  QORV_TYPE(DMBoosterManifestContainer, TemplateObject)
 public:
  std::vector<Ref<DMBoosterTemplate>> m_templates;
};

class DMBoosterManager : public ManagerOf<DMBoosterManager> {
  QORV_TYPE(DMBoosterManager, CoreManager)
 public:
  static constexpr int32_t DMBOOSTER_MANIFEST_TID = 1149883518;

  // Of boosters with the same key the last one is used.
  class DMBoosterManifest : public CoreManifest {
    QORV_TYPE(DMBoosterManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();
    std::vector<Ref<DMBoosterTemplate>> BoosterTemplates;
    std::optional<std::map<int32_t, Ref<DMBoosterTemplate>>> BoosterDictionary;
    std::map<int32_t, Ref<DMBoosterTemplate>> UnitBoosterDictionary;
  };

  DMBoosterManager();
  ~DMBoosterManager() override;
  void InitializeManager() override;

  DMBoosterTemplate* GetDMBooster(int32_t a_templateID) const;
  DMBoosterTemplate* GetUnitBooster(int32_t a_unitID) const;
  DMBoosterTemplate* GetBoosterFromOfferId(std::string_view a_offerId) const;  // the first match
  bool ContainsTokenId(int32_t a_tokenId) const;
  static DMBoosterTemplate* Find(int32_t a_id) { return Get().GetDMBooster(a_id); }

  Ref<DMBoosterManifest> Manifest;  // empty if the content has none
};

}  // namespace qorv
