// Base class of all components that are visible in the world: meshes, lines, particles.
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/view/Material.h"

namespace qorv {

class Drawn : public Component {
  QORV_TYPE(Drawn, Component)
 public:
  // The bounding box in the world; a point if there is nothing to draw.
  virtual Bounds Box() const;

  // The material, which other renderers may share: changes affect all of them. Setting it replaces the copy that
  // OwnMaterial has created.
  const Ref<Material>& SharedMaterial() const { return m_material; }
  void SetSharedMaterial(Ref<Material> a_material);
  // Returns a copy of the material that only this renderer uses. Created by the first call. Null if there is no
  // material.
  const Ref<Material>& OwnMaterial();

  // Values that replace those of the material for this renderer.
  Overrides GetOverrides() const { return m_overrides; }
  void SetOverrides(Overrides a_overrides);

  // Blended objects of the same material queue are sorted by layer, then by order, then from far to near. Has no effect
  // on opaque objects.
  const std::string& SortingLayer() const { return m_sortingLayer; }
  void SetSortingLayer(std::string a_name) { m_sortingLayer = std::move(a_name); }
  int SortingOrder() const { return m_sortingOrder; }
  void SetSortingOrder(int a_order) { m_sortingOrder = a_order; }

  bool castsShadows = true;

  // All enabled and shown components in the order of enabling.
  static const std::vector<Drawn*>& All();

  void OnAttached() override;
  void OnEnabled() override;
  void OnDisabled() override;

  // Used by the window for drawing.
  const Overrides& OverridesToDraw() const { return m_overrides; }
  uint32_t Change() const { return m_change; }  // increases when the material or the overrides are replaced

 private:
  Ref<Material> m_material;
  Overrides m_overrides;
  std::string m_sortingLayer = "Default";
  int m_sortingOrder = 0;
  int m_place = -1;
  uint32_t m_change = 1;
  bool m_ownsMaterial = false;
};

}  // namespace qorv
