// Marks the target that a unit would attack first, while the player drags the unit over the battlefield and for a
// moment after it was deployed. The army bar reports the drag. The battle reports deployed units and its end.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/scene/Component.h"
#include "foundation/math/FixedVectors.h"

namespace qorv {

class CitizenData;
class CitizenInstance;
class TargetBang;
class TargetableInstance;
struct TargetInfo;

class TargetIndicatorManager final : public Component {
  QORV_TYPE(TargetIndicatorManager, Component)
 public:
  enum class UnitType : int32_t { DROP, DRAG, NONE };
  static constexpr float FORCE_TARGET_UPDATE_TIME = 0.2f;  // seconds

  TargetIndicatorManager();
  ~TargetIndicatorManager() override;
  static TargetIndicatorManager* Instance() { return s_instance; }  // null outside the game scene
  static bool HasInstance() { return s_instance != nullptr; }

  // --- Dragging a unit from the army bar ---
  void NewDraggingInstance(const CitizenData& a_citizen);
  void NewDraggingPosition(FixedVector3 a_position);  // a_position must be a valid deployment position
  void DraggedOutOfDeploymentZone();
  void DraggingInstancePlaced(bool a_deployed);

  // --- Battle ---
  void NewUnitPlaced(CitizenInstance& a_instance);
  void HandleCombatConcluded();

  void PersistTargetBang(bool a_persist);
  bool TargetIndicatorActive() const;
  void PreloadTargetBang() const;
  CitizenInstance* Unit() const;

  void OnCreated() override { s_instance = this; }
  void OnDestroyed() override { s_instance = nullptr; }
  void OnFrame() override;

 private:
  static inline TargetIndicatorManager* s_instance = nullptr;

  void SetUnit(Ref<CitizenInstance> a_unit);
  void SearchFrom(FixedVector3 a_position);
  void ChangeDragTarget(Ref<TargetableInstance> a_target);
  void OnFirstTargetFound(const TargetInfo& a_target);
  void OnTargetDied(TargetableInstance* a_target);
  void ShowMarker(const TargetableInstance& a_target);
  void CloseMarker();
  void DropPreview();
  void ListenToDeath(bool a_listen);

  // Set by the .tree file.
  int32_t m_targetBangTID = 0;
  float m_lifeTime = 1;  // seconds until the marker closes after the deployment

  Ref<TargetBang> m_targetBangInstance;
  Ref<CitizenInstance> m_unit;
  Ref<TargetableInstance> m_currentTarget;
  UnitType m_type = UnitType::NONE;
  std::optional<FixedVector3> m_lastPos;  // position of the last search during this drag
  double m_lastTargetSearchTime = -1;     // real time
  bool m_forceDragTargetUpdate = false;
  std::optional<FixedVector3> m_lastReceivedDragPos;
};

}  // namespace qorv
