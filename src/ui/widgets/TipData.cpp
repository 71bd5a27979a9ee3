#include "ui/widgets/TipData.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE(TipData::TipInfo) {
  type.In<TipData>();
  type.Add("m_titleText", &Self::m_titleText);
  type.Add("m_descriptionText", &Self::m_descriptionText);
}

QORV_DESCRIBE(TipData) {
  type.Add("m_tipInfos", &Self::m_tipInfos);
}

TipData::TipInfo::TipInfo() = default;
TipData::TipInfo::~TipInfo() = default;

}  // namespace qorv
