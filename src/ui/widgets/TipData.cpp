/*
 * Registers the fields of a tip and defines its constructor and destructor here, where
 * LocalizationText.h is included.
 */
#include "ui/widgets/TipData.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE(TipData::TipInfo) {
  type.In<TipData>();
  QORV_FIELDS(m_titleText, m_descriptionText);
}

QORV_DESCRIBE(TipData) {
  QORV_FIELDS(m_tipInfos);
}

TipData::TipInfo::TipInfo() = default;
TipData::TipInfo::~TipInfo() = default;

}  // namespace qorv
