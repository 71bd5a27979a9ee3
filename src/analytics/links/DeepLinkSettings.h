// What happens when the player follows a link into the game, by its destination (DeepLinkDataManager).
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/content/TemplateObject.h"

namespace qorv {

namespace ServerShared {
class ResultList;
}

class DeepLinkSettings final : public TemplateObject {
  QORV_TYPE(DeepLinkSettings, TemplateObject)
 public:
  struct DeepLinkClientData {
    QORV_STRUCT(DeepLinkClientData)
    int32_t m_deepLinkTypeId = 0;  // that of the DeepLinkDataTemplate
    std::string m_debugNote;
    Ref<ServerShared::ResultList> m_results;
  };

  DeepLinkSettings();
  ~DeepLinkSettings() override;
  ServerShared::ResultList* GetResultsForDestination(const std::string& a_destination) const;  // may be none

  std::vector<DeepLinkClientData> m_deepLinkClientData;
};

}  // namespace qorv
