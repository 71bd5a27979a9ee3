// Defines the results that are run when the player opens a deep link, for each destination of DeepLinkDataManager.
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
    int32_t m_deepLinkTypeId = 0;  // the m_id of a DeepLinkDataTemplate
    std::string m_debugNote;
    Ref<ServerShared::ResultList> m_results;
  };

  DeepLinkSettings();
  ~DeepLinkSettings() override;
  ServerShared::ResultList* GetResultsForDestination(const std::string& a_destination) const;  // may be null

  std::vector<DeepLinkClientData> m_deepLinkClientData;
};

}  // namespace qorv
