// Base of all components that are seen in the world: meshes, lines, particles.
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/view/Material.h"

namespace qorv {

class Drawn : public Component {
  QORV_TYPE(Drawn, Component)
 public:
  // The box around it in the world, as its object stands now; a point when there is nothing to see.
  virtual Bounds Box() const;

  // The material it shares with others: writing it shows on all of them. Setting one replaces an own copy.
  const Ref<Material>& SharedMaterial() const { return m_material; }
  void SetSharedMaterial(Ref<Material> a_material);
  // A copy for this renderer alone, made when it is first asked for and kept. None without a material.
  const Ref<Material>& OwnMaterial();

  // Values that stand above those of the material, for this renderer alone.
  Overrides GetOverrides() const { return m_overrides; }
  void SetOverrides(Overrides a_overrides);

  // Among things of one queue: by the layer, then by the order, then far to near.
  const std::string& SortingLayer() const { return m_sortingLayer; }
  void SetSortingLayer(std::string a_name) { m_sortingLayer = std::move(a_name); }
  int SortingOrder() const { return m_sortingOrder; }
  void SetSortingOrder(int a_order) { m_sortingOrder = a_order; }

  bool castsShadows = true;

  // All that are enabled and shown, in the order of enabling.
  static const std::vector<Drawn*>& All();

  void OnAttached() override;
  void OnEnabled() override;
  void OnDisabled() override;

  // For the window.
  const Overrides& OverridesToDraw() const { return m_overrides; }
  uint32_t Change() const { return m_change; }  // rises with another material and with the overrides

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
