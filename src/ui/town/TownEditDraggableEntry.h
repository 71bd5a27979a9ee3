// The object that is dragged from a card of the town editor: a picture at first, and the building itself once it is
// dragged onto the town.
#pragma once

#include <vector>

#include "engine/screen/PointerEvents.h"

namespace qorv {

class BuildingInstance;
class BuildingRenderBehavior;
class Picture;
class TownEditEntry;
class TownEditHUDUI;

class TownEditDraggableEntry final : public Component,
                                     public PointerDownHandler,
                                     public DragBeginHandler,
                                     public DragHandler,
                                     public DragEndHandler {
  QORV_TYPE(TownEditDraggableEntry, Component)
 public:
  TownEditDraggableEntry();
  ~TownEditDraggableEntry() override;

  void Init(TownEditEntry* a_parentCard, TownEditHUDUI* a_townEditHUD);

  // Unused: the drag begins on the card, which then makes this object the drag target.
  void OnPointerDown(PointerData& /*a_data*/) override {}
  void OnDragBegin(PointerData& /*a_data*/) override {}
  void OnDrag(PointerData& a_data) override;
  void OnDragEnd(PointerData& a_data) override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  bool IsOverEditor(Vector2 a_pixel) const;
  void CreateBuilding();
  BuildingRenderBehavior* CarriedBuilding() const;
  void Carry();
  void PlaceAsByTap();

  // Set by the .tree file.
  Ref<Picture> m_portrait;
  Ref<Picture> m_bg;

  Ref<TownEditEntry> m_parentCard;
  Ref<TownEditHUDUI> m_townEditHUD;
  Vector2 m_finger;          // display pixels
  bool m_isCreated = false;  // true once there is a building, even if it is removed during the drag
  Ref<BuildingRenderBehavior> m_draggedBldg;
  std::vector<Ref<BuildingInstance>> m_bldgInstances;  // the building and the instances linked to it
};

}  // namespace qorv
