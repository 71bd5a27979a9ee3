// On the template of an effect that hangs on a model: which of its renderers a screen that shows the model has to draw
// on its own layer.
#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class Drawn;

class UI3DFXHelper final : public Component {
  QORV_TYPE(UI3DFXHelper, Component)
 public:
  UI3DFXHelper();
  ~UI3DFXHelper() override;

  const std::vector<Ref<Drawn>>& Renderers() const { return m_renderers; }
  void SetSortingLayer(const std::string& a_name) const;

 private:
  std::vector<Ref<Drawn>> m_renderers;  // set in the content
};

}  // namespace qorv
