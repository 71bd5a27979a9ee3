/*
 * Obtains a marker from the town client at the start, moves it to the middle of the tile below the
 * owner on each frame, and hands it to the pool when the component is destroyed. If there is no
 * town or no marker, OnFrame does nothing. The colour is taken from m_validPosition on each frame
 * in which there is ground below.
 */
#include "client/combat/CitizenGroundMarkerBehavior.h"

#include "client/start/ClientConstants.h"
#include "client/town/TownClientManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/Drawn.h"
#include "engine/view/Rays.h"
#include "foundation/types/Describe.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/town/grid/GridData.h"

namespace qorv {

QORV_DESCRIBE(CitizenGroundMarkerBehavior) {}

// The two differ in brightness, too, for players who cannot tell red from green.
static constexpr Color c_valid{0, 1, 0};
static constexpr Color c_invalid{0.5f, 0, 0};

CitizenGroundMarkerBehavior::CitizenGroundMarkerBehavior() = default;
CitizenGroundMarkerBehavior::~CitizenGroundMarkerBehavior() = default;

void CitizenGroundMarkerBehavior::OnStarted() {
  constexpr Vector2 c_oneTile{TownClientManager::c_tileSize, TownClientManager::c_tileSize};
  TownClientManager* town = m_groundMarker ? nullptr : TownClientManager::Instance();
  if (town) m_groundMarker = town->CreateGroundMarker(Owner().Position(), c_oneTile, c_valid, m_groundMarkerRenderer);
}

void CitizenGroundMarkerBehavior::OnFrame() {
  if (!m_groundMarker) return;
  const Vector3 place = Owner().Position();
  // Starts one unit above the owner, so that ground at exactly the owner's height is still hit.
  const Ray down{place + Vector3::Up, -Vector3::Up};
  const bool isOverGround =
      static_cast<bool>(Rays::First(down, ClientConstants::Mask(ClientConstants::LAYERMASK_DEPLOY)));
  if (isOverGround) {
    const IntVector2 tile = GridData::WorldToGridCoordinates({place.x, place.y, place.z});
    // Going to a tile and back snaps the marker to the middle of the tile while the owner moves
    // freely.
    const Vector3 middle = GridData::GridToWorldCoordinatesCentered(tile).ToVector();
    m_groundMarker->SetPosition({middle.x, 0.1f, middle.z});
    if (m_groundMarkerRenderer) {
      Overrides looks = m_groundMarkerRenderer->GetOverrides();
      looks.SetColor("_tintColor", m_validPosition ? c_valid : c_invalid);
      m_groundMarkerRenderer->SetOverrides(std::move(looks));
    }
  }
  // Away from the ground the marker is only hidden, so it can return as soon as the ray hits
  // again.
  m_groundMarker->SetActive(isOverGround);
}

void CitizenGroundMarkerBehavior::OnDestroyed() {
  GameObjectPool::ReleaseToPool(m_groundMarker.Get());
  m_groundMarker = nullptr;
  m_groundMarkerRenderer = nullptr;
}

}  // namespace qorv
