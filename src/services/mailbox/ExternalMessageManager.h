// Rewards for invitations that players send outside the game: for the invited player, and for players who have invited
// enough others.
#pragma once

#include <map>
#include <vector>

#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

// The content of the manifest file.
class ExternalMessageManifestContainer final : public TemplateObject {
  QORV_TYPE(ExternalMessageManifestContainer, TemplateObject)
 public:
  std::vector<Ref<ExternalMessageRewardTemplate>> ExternalMessageRewardTemplates;
};

class ExternalMessageManager final : public ManagerOf<ExternalMessageManager> {
  QORV_TYPE(ExternalMessageManager, CoreManager)
 public:
  static constexpr int32_t EXTERNAL_MESSAGE_MANIFEST_TID = 1619708990;
  using Templates = std::vector<Ref<ExternalMessageRewardTemplate>>;

  class ExternalMessageManifest final : public CoreManifest {
    QORV_TYPE(ExternalMessageManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();  // throws if two templates have the same id

    Templates ExternalMessageTemplates;
    std::map<int32_t, Ref<ExternalMessageRewardTemplate>> ExternalMessageTemplateDictionary;
  };

  ExternalMessageManager();
  void InitializeManager() override;

  // These return null or an empty list if there is no matching template.
  Ref<ExternalMessageRewardTemplate> GetExternalMessageTemplate(int32_t a_templateID) const;
  const Templates& GetAllExternalMessageTemplates() const;
  Ref<ExternalMessageRewardTemplate> GetRewardTemplateFromGoal(int32_t a_progress) const;
  Ref<ExternalMessageRewardTemplate> GetRewardTemplateForReceiver() const;

 private:
  Ref<ExternalMessageManifest> m_externalMessageManifest;
};

}  // namespace qorv
