// The destinations of deep links, for example "shop", or "event/17" with an id. Push notifications contain such links
// as well. DeepLinkSettings defines what happens at each destination.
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
  // What follows the destination: the player's own id, or the id of the live event that the notification is about.
  enum class DeepLinkExtraData : int32_t { None, PlayerId, EventId };
  static constexpr const char* DEEP_LINK_SEPARATOR = "/";

  std::string GenerateDeepLinkPN(const PNMessageTemplate& a_message) const;

  int32_t m_id = 0;
  DeepLinkExtraData m_extraDataType = DeepLinkExtraData::None;
  std::string m_debugNote;
  std::string m_deepLinkDestination;
};
QORV_ENUM(DeepLinkDataTemplate::DeepLinkExtraData)

// The asset that contains all destinations.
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

  // Returns null if there is no such destination.
  const DeepLinkDataTemplate* GetDeepLinkDataTemplate(int32_t a_id) const;
  const DeepLinkDataTemplate* GetDeepLinkDataTemplate(const std::string& a_destination) const;

  Ref<DeepLinkDataManifest> Manifest;  // null if the asset is missing
};

}  // namespace qorv
