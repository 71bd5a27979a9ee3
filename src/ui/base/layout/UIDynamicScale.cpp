#include "ui/base/layout/UIDynamicScale.h"

#include "foundation/types/Describe.h"
#include "ui/base/MainUICanvas.h"

namespace qorv {

QORV_DESCRIBE(UIDynamicScale) {
  QORV_FIELDS(m_scaleAtNormalRatio, m_scaleAtExcessRatioMax);
}

void UIDynamicScale::OnStarted() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (!canvas) return;
  Owner().SetLocalScale(Vector3::One * Lerp(m_scaleAtExcessRatioMax, m_scaleAtNormalRatio, canvas->DynmaicScaleRange));
}

}  // namespace qorv
