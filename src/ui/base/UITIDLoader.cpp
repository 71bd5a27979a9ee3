#include "ui/base/UITIDLoader.h"

#include "assets/AssetCacher.h"
#include "foundation/types/Describe.h"
#include "ui/base/MainUICanvas.h"

namespace qorv {

QORV_DESCRIBE(UITIDLoader) {
  QORV_FIELDS(m_referenceTID);
  QORV_METHODS(LoadReferenceTIDToMainCanvas);
}

void UITIDLoader::OnStarted() {
  if (m_referenceTID != -1) AssetCacher::Get().CacheAsset(m_referenceTID);
}

void UITIDLoader::LoadReferenceTIDToMainCanvas() {
  if (MainUICanvas* canvas = MainUICanvas::Instance()) canvas->LoadAndInstantiateTID(m_referenceTID);
}

}  // namespace qorv
