// Lists the renderers of an effect that is attached to a model. Screens that show the model move them to their own
// sorting layer.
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
  std::vector<Ref<Drawn>> m_renderers;  // set by the .tree file
};

}  // namespace qorv
