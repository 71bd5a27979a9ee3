// The icons of gold, dust and TP.
#pragma once

#include <vector>

#include "engine/content/TemplateObject.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Currency;

struct ResourceDisplayData {
  QORV_STRUCT(ResourceDisplayData)
  // Set by the .data file.
  Enums::RTYPE m_resType = Enums::RTYPE::NONE;
  int32_t m_largeIcon = 0;
  int32_t m_smallIcon = 0;
};

class ResourceSettings final : public TemplateObject {
  QORV_TYPE(ResourceSettings, TemplateObject)
 public:
  // Each returns the template id of a sprite, or 0 if there is none.
  int32_t GetResourceIcon(Enums::RTYPE a_type, bool a_lowRes) const;
  int32_t GetResourceIcon(const Currency& a_currency, bool a_lowRes) const;

 private:
  // Set by the .data file.
  std::vector<ResourceDisplayData> m_resourceDisplayDatas;
};

}  // namespace qorv
