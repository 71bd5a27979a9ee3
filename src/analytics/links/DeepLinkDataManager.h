// The places in the game to which links lead: "shop", or "event/17" with an id. Notices on the device carry such links,
// too. DeepLinkSettings says what happens at each.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "simulation/game/CoreManager.h"

namespace qorv {

class PNMessageTemplate;

class DeepLinkDataTemplate final : public Object {
  QORV_TYPE(DeepLinkDataTemplate, Object)
 public:
  // What follows the destination: the player's own id, or that of the live event which the notice tells of.
  enum class DeepLinkExtraData : int32_t { None, PlayerId, EventId };
  static constexpr const char* DEEP_LINK_SEPARATOR = "/";

  std::string GenerateDeepLinkPN(const PNMessageTemplate& a_message) const;

  int32_t m_id = 0;
  DeepLinkExtraData m_extraDataType = DeepLinkExtraData::None;
  std::string m_debugNote;
  std::string m_deepLinkDestination;
};
QORV_ENUM(DeepLinkDataTemplate::DeepLinkExtraData)

// The authored asset.
class DeepLinkManifestContainer final : public TemplateObject {
  QORV_TYPE(DeepLinkManifestContainer, TemplateObject)
 public:
  std::vector<Ref<DeepLinkDataTemplate>> DeepLinkDataTemplates;
};

class DeepLinkDataManager final : public ManagerOf<DeepLinkDataManager> {
  QORV_TYPE(DeepLinkDataManager, CoreManager)
 public:
  static constexpr int32_t DEEP_LINK_DATA_MANIFEST_TID = 1492340183;

  class DeepLinkDataManifest final : public CoreManifest {
    QORV_TYPE(DeepLinkDataManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    std::vector<Ref<DeepLinkDataTemplate>> DeepLinkData;
  };

  DeepLinkDataManager();
  void InitializeManager() override;

  // None for what is not in the table.
  const DeepLinkDataTemplate* GetDeepLinkDataTemplate(int32_t a_id) const;
  const DeepLinkDataTemplate* GetDeepLinkDataTemplate(const std::string& a_destination) const;

  Ref<DeepLinkDataManifest> Manifest;  // none without the asset
};

}  // namespace qorv
