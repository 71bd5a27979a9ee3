#include "client/combat/UI3DFXHelper.h"

#include "engine/scene/SceneObject.h"
#include "engine/view/Drawn.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(UI3DFXHelper) {
  QORV_FIELDS(m_renderers);
}

UI3DFXHelper::UI3DFXHelper() = default;
UI3DFXHelper::~UI3DFXHelper() = default;

void UI3DFXHelper::SetSortingLayer(const std::string& a_name) const {
  for (const Ref<Drawn>& renderer : m_renderers) {
    if (renderer) renderer->SetSortingLayer(a_name);
  }
}

}  // namespace qorv
