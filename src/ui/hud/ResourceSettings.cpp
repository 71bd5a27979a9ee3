#include "ui/hud/ResourceSettings.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(ResourceDisplayData) {
  type.Add("m_resType", &Self::m_resType);
  type.Add("m_largeIcon", &Self::m_largeIcon);
  type.Add("m_smallIcon", &Self::m_smallIcon);
}

QORV_DESCRIBE(ResourceSettings) {
  type.Add("m_resourceDisplayDatas", &Self::m_resourceDisplayDatas);
}

int32_t ResourceSettings::GetResourceIcon(Enums::RTYPE /*a_type*/, bool /*a_lowRes*/) const {
  NotBuilt("ResourceSettings::GetResourceIcon");
}
int32_t ResourceSettings::GetResourceIcon(const Currency& /*a_currency*/, bool /*a_lowRes*/) const {
  NotBuilt("ResourceSettings::GetResourceIcon");
}

}  // namespace qorv
