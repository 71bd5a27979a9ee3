// What a finger drags from a card of the town editor: a picture, and from the edge of the town on the building itself.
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

  // It gets the drags only when it hears of all of them.
  void OnPointerDown(PointerData& /*a_data*/) override {}
  void OnDragBegin(PointerData& /*a_data*/) override {}
  void OnDrag(PointerData& a_data) override;
  void OnDragEnd(PointerData& a_data) override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  bool IsOverEditor(Vector2 a_pixel) const;
  void CreateBuilding();
  void Carry();
  void PlaceAsByTap();

  // Set in the tree.
  Ref<Picture> m_portrait;
  Ref<Picture> m_bg;

  Ref<TownEditEntry> m_parentCard;
  Ref<TownEditHUDUI> m_townEditHUD;
  Vector2 m_finger;  // display pixels
  Ref<BuildingRenderBehavior> m_draggedBldg;
  std::vector<Ref<BuildingInstance>> m_bldgInstances;  // it, and what is linked to it
};

}  // namespace qorv
