/*
 * Shows one marker on the target that a unit would attack, first during a drag and then after
 * deployment. In DRAG mode m_unit is an extra preview unit that is moved along and searches for
 * targets itself. In DROP mode it is the deployed unit, which reports its first target through
 * OnFoundTargetCB. The target and its marker outlive the drop, so the marker stays in place if the
 * deployed unit makes the same choice.
 */
#include "client/combat/TargetIndicatorManager.h"

#include "client/combat/TargetBang.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "platform/pools/GameObjectPool.h"
#include "platform/pools/PrefillHelper.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/ports/UnitViewPort.h"
#include "simulation/units/CitizenInstance.h"
#include "ui/base/MainUICanvas.h"

namespace qorv {

QORV_DESCRIBE(TargetIndicatorManager) {
  QORV_FIELDS(m_targetBangTID, m_lifeTime);
}

// This is 5.5 squared, to be compared with squared distances. A move of 3 along x and 4 along z
// gives 25 and counts as near; 4 and 4 gives 32 and does not.
static constexpr FixedValue HALF_TILE_SQR{30.25f};

TargetIndicatorManager::TargetIndicatorManager() = default;
TargetIndicatorManager::~TargetIndicatorManager() = default;

CitizenInstance* TargetIndicatorManager::Unit() const {
  return m_unit.Get();
}
void TargetIndicatorManager::SetUnit(Ref<CitizenInstance> a_unit) {
  // The callback is removed from the old unit first, so a unit that has been replaced can no
  // longer change the marker.
  if (m_unit) m_unit->OnFoundTargetCB.Remove(this, &TargetIndicatorManager::OnFirstTargetFound);
  m_unit = std::move(a_unit);
}

// --- Dragging a unit from the army bar ---

void TargetIndicatorManager::NewDraggingInstance(const CitizenData& a_citizen) {
  GameInstance* game = Current::Game();
  if (!game) return;
  // Must come before SetUnit, which would replace an older preview without releasing its analyzer
  // and view.
  DropPreview();
  const auto data = New<CitizenData>(a_citizen.TemplateID(), a_citizen.Level());
  const auto preview = New<CitizenInstance>(data, *game, -1, false);
  preview->CreateCitizenAnalyzer();
  SetUnit(preview);
  m_type = UnitType::DRAG;
  // Without a last position, the first NewDraggingPosition always searches.
  m_lastPos.reset();
}

void TargetIndicatorManager::NewDraggingPosition(FixedVector3 a_position) {
  if (m_type != UnitType::DRAG || !m_unit) return;
  m_lastReceivedDragPos = a_position;
  if (!std::exchange(m_forceDragTargetUpdate, false)) {
    using enum TargetableInstance::TargetingFlags;
    // m_lastPos is the place of the last search, not of the last call, so many small moves add up
    // until a new search is due.
    const bool isNear = m_lastPos && (*m_lastPos - a_position).SqrMagnitude() < HALF_TILE_SQR;
    if (isNear && m_currentTarget && m_currentTarget->ValidTarget() && m_currentTarget->CanBeTargeted(All | Direct)) {
      return;
    }
  }
  SearchFrom(a_position);
}

void TargetIndicatorManager::SearchFrom(FixedVector3 a_position) {
  m_lastPos = a_position;
  m_unit->SetPosition(a_position);
  ChangeDragTarget(m_unit->FindPotentialTarget(m_unit->Template()->PathTolerance));
  // Also set if nothing was found, so that OnFrame waits for the full interval before it tries
  // again.
  m_lastTargetSearchTime = Clock::Real();
}

void TargetIndicatorManager::ChangeDragTarget(Ref<TargetableInstance> a_target) {
  // If the search finds nothing, the old target and its marker stay. The same target is only
  // handled again if its marker is gone.
  if (!a_target || (a_target == m_currentTarget && m_targetBangInstance)) return;
  CloseMarker();
  // ListenToDeath works on m_currentTarget, so it has to be called once before the assignment and
  // once after it.
  ListenToDeath(false);
  m_currentTarget = std::move(a_target);
  ListenToDeath(true);
  ShowMarker(*m_currentTarget);
}

// The preview and DRAG mode are kept, so the drag can return to the zone. With no current target,
// the next position then leads to a search.
void TargetIndicatorManager::DraggedOutOfDeploymentZone() {
  ListenToDeath(false);
  m_currentTarget = nullptr;
  m_lastReceivedDragPos.reset();  // otherwise the next frames would show the marker again
  CloseMarker();
}

void TargetIndicatorManager::DraggingInstancePlaced(bool a_deployed) {
  // m_type must still be DRAG here, otherwise DropPreview does nothing.
  DropPreview();
  if (a_deployed && TargetIndicatorActive()) {
    m_targetBangInstance->SetLifetime(m_lifeTime);
  } else {
    CloseMarker();
  }
  // m_currentTarget is kept, because the deployed unit will probably choose the same target.
  ListenToDeath(false);
  m_type = UnitType::NONE;
  m_lastPos.reset();
  m_lastTargetSearchTime = -1;
  m_lastReceivedDragPos.reset();
}

// Repeats the search while the pointer rests, because the best target can change without any
// movement. If no position is known yet, the flag stays set and the next NewDraggingPosition
// searches in any case.
void TargetIndicatorManager::OnFrame() {
  if (m_type != UnitType::DRAG || Clock::Real() - m_lastTargetSearchTime < FORCE_TARGET_UPDATE_TIME) return;
  m_forceDragTargetUpdate = true;
  if (m_lastReceivedDragPos) NewDraggingPosition(*m_lastReceivedDragPos);
}

// --- Battle ---

void TargetIndicatorManager::NewUnitPlaced(CitizenInstance& a_instance) {
  DropPreview();
  // This also ends the wait for a unit placed earlier: only the latest one can still move the
  // marker.
  SetUnit(&a_instance);
  a_instance.OnFoundTargetCB.Add(this, &TargetIndicatorManager::OnFirstTargetFound);
  m_type = UnitType::DROP;
}

void TargetIndicatorManager::OnFirstTargetFound(const TargetInfo& a_target) {
  // a_target is only a reference, so the target gets its own Ref before SetUnit lets go of the
  // unit.
  const Ref<TargetableInstance> target = a_target.Instance;
  SetUnit(nullptr);
  // The drag has already marked this target, so only its lifetime starts again and the marker does
  // not flicker.
  if (target == m_currentTarget && m_targetBangInstance) {
    m_targetBangInstance->SetLifetime(m_lifeTime);
    return;
  }
  CloseMarker();
  m_currentTarget = target;
  m_type = UnitType::NONE;
  if (!target) return;
  ShowMarker(*target);
  if (m_targetBangInstance) m_targetBangInstance->SetLifetime(m_lifeTime);
}

void TargetIndicatorManager::HandleCombatConcluded() {
  DropPreview();
  SetUnit(nullptr);
  ListenToDeath(false);
  m_currentTarget = nullptr;
  CloseMarker();
  m_type = UnitType::NONE;
  m_lastTargetSearchTime = -1;
  m_lastReceivedDragPos.reset();
}

// Removes the invisible unit that is used to find the target during a drag. Deployed units are not affected.
void TargetIndicatorManager::DropPreview() {
  if (m_type != UnitType::DRAG || !m_unit) return;
  // Keeps the preview alive after SetUnit has cleared m_unit, until its analyzer and view are
  // released.
  const Ref<CitizenInstance> preview = m_unit;
  SetUnit(nullptr);
  preview->RemoveAnalyzerFromWorld();
  UnitViewPort::Get().ReleaseView(preview->View());
}

void TargetIndicatorManager::ListenToDeath(bool a_listen) {
  if (!m_currentTarget) return;
  // Removing before adding means that the manager is registered at most once, however often this
  // is called.
  m_currentTarget->OnInstanceDied.Remove(this, &TargetIndicatorManager::OnTargetDied);
  if (a_listen) m_currentTarget->OnInstanceDied.Add(this, &TargetIndicatorManager::OnTargetDied);
}

void TargetIndicatorManager::OnTargetDied(TargetableInstance*) {
  ListenToDeath(false);
  m_currentTarget = nullptr;
  // m_lastPos is where the preview searched last, so a replacement is found without waiting for
  // the pointer to move.
  if (m_type == UnitType::DRAG && m_unit && m_lastPos) SearchFrom(*m_lastPos);
}

// --- Marker ---

void TargetIndicatorManager::ShowMarker(const TargetableInstance& a_target) {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  const Ref<TargetBang> marker = canvas ? GameObjectPool::GetFromPool<TargetBang>(m_targetBangTID) : nullptr;
  if (!marker) return;
  m_targetBangInstance = marker;
  marker->Owner().SetParent(&canvas->OffsetTransform()->Owner(), Keep::Local);
  marker->Owner().MoveFirst();  // behind all other elements of the canvas
  marker->targetTransform = a_target.ViewTransform();
  marker->Reset();
  marker->RegisterOnClose([self = Ref(this)](SceneObject* a_closed) {
    // An older marker can finish closing after a new one has taken its place. The comparison keeps
    // it from clearing the reference to the new one.
    if (self && self->m_targetBangInstance && &self->m_targetBangInstance->Owner() == a_closed) {
      self->m_targetBangInstance = nullptr;
    }
  });
  // Activated last, once the parent, the target and the callback are set.
  marker->Owner().SetActive(true);
}

void TargetIndicatorManager::CloseMarker() {
  if (!TargetIndicatorActive()) return;
  // The member is cleared before ForceClose raises the callback from ShowMarker, which then has
  // nothing left to do. The local Ref holds the marker during the call.
  const Ref<TargetBang> marker = std::exchange(m_targetBangInstance, nullptr);
  marker->ForceClose();
}

void TargetIndicatorManager::PersistTargetBang(bool a_persist) {
  if (TargetIndicatorActive()) m_targetBangInstance->PersistIndicator = a_persist;
}
bool TargetIndicatorManager::TargetIndicatorActive() const {
  return m_targetBangInstance && m_targetBangInstance->Running();
}
void TargetIndicatorManager::PreloadTargetBang() const {
  PrefillHelper::CacheAndPrefillAsync(m_targetBangTID, 3, 1);
}

}  // namespace qorv
