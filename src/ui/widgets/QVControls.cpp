#include "ui/widgets/QVControls.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QVButton) {
  type.Namespace("Platform.UI");
  type.Add("m_UnloadAssets", &Self::m_UnloadAssets);
}

QORV_DESCRIBE(QVImage) {
  type.Namespace("Platform.UI");
  type.Add("m_UnloadAssets", &Self::m_UnloadAssets);
}

QORV_DESCRIBE(QVRawImage) {
  type.Namespace("Platform.UI");
  type.Add("m_UnloadAssets", &Self::m_UnloadAssets);
}

void QVButton::OnDestroyed() {
  NotBuilt("QVButton::OnDestroyed");
}

void QVImage::OnDestroyed() {
  NotBuilt("QVImage::OnDestroyed");
}

void QVRawImage::OnDestroyed() {
  NotBuilt("QVRawImage::OnDestroyed");
}

}  // namespace qorv
