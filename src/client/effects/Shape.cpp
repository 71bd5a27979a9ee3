#include "client/effects/Shape.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "client/town/TownClientManager.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/powers/CombatPowerTemplate.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

QORV_DESCRIBE(Shape) {}
QORV_DESCRIBE(CircleShape) {}
QORV_DESCRIBE(RectangleShape) {}

static constexpr float TILE = TownClientManager::c_tileSize;  // size of the outline models

Shape::Shape(Ref<CombatPower> a_power, AttachRule a_rule) : m_power(std::move(a_power)), m_attachRule(a_rule) {}
Shape::~Shape() = default;

std::vector<Ref<Shape>> Shape::InitializeTargetIndicators(Ref<CombatPower> a_power) {
  std::vector<Ref<Shape>> shapes;
  GameInstance* game = Current::Game();
  if (!a_power || !game || !game->Combat) return shapes;
  const AttachRule rule = a_power->GetAttatchRule();
  for (const CombatPower::Indicator& area : a_power->TargetIndicators(*game->Combat)) {
    const Ref<Shape> shape = area.isRectangle ? Ref<Shape>(New<RectangleShape>(a_power, rule, area.width, area.length))
                                              : Ref<Shape>(New<CircleShape>(a_power, rule, area.radius));
    shape->CreateShape();
    shapes.push_back(shape);
  }
  return shapes;
}

const std::vector<UserShape>& Shape::CreateShape() {
  const int32_t cap = m_power->Template->m_targetCap;
  const CombatPower::Sources& users = m_power->AbilitySources();
  if (cap == 0) {
    CreateUserShape(nullptr);
  } else {
    const size_t count = cap < 0 ? users.size() : std::min(users.size(), static_cast<size_t>(cap));
    for (size_t i = 0; i < count; ++i) CreateUserShape(users[i].Get());
  }
  return m_shapeObjects;
}

bool Shape::HasUsers() {
  for (size_t i = m_shapeObjects.size(); i-- > 0;) {
    const Ref<TargetableInstance>& user = m_shapeObjects[i].m_target;
    if (!(user ? user->IsAlive() : m_power->HasSources())) DestroyUserShape(i);
  }
  return !m_shapeObjects.empty();
}

void Shape::Destroy() {
  while (!m_shapeObjects.empty()) DestroyUserShape(m_shapeObjects.size() - 1);
}

void Shape::DestroyUserShape(size_t a_index) {
  qorv::Destroy(m_shapeObjects[a_index].m_shapeObject.Get());
  m_shapeObjects.erase(m_shapeObjects.begin() + static_cast<ptrdiff_t>(a_index));
}

static Vector3 PlaceOf(const TargetableInstance& a_unit) {
  const SceneObject* view = a_unit.ViewTransform();
  return view ? view->Position() : a_unit.Position().ToVector();
}

// --- CircleShape ---

CircleShape::CircleShape(Ref<CombatPower> a_power, AttachRule a_rule, float a_radius)
    : Shape(std::move(a_power), a_rule), m_radius(a_radius) {}

void CircleShape::CreateUserShape(TargetableInstance* a_unit) {
  const bool isShared = m_attachRule != AttachRule::CenterOnUser;  // the single outline under the finger
  const TownClientManager* town = TownClientManager::Instance();
  if (m_radius <= 0 || (isShared && !m_shapeObjects.empty()) || !town || !town->m_powerArea) return;
  SceneObject* outline = SceneObject::Clone(*town->m_powerArea);
  if (!outline) return;
  outline->SetLocalScale(Vector3::One * (m_radius / TILE * 2));
  m_shapeObjects.push_back({isShared ? nullptr : a_unit, outline});
}

void CircleShape::UpdatePosition(const Vector3& a_touchPos) {
  for (const auto& [unit, outline] : m_shapeObjects) {
    if (!outline) continue;
    outline->SetPosition(unit ? unit->Position().ToVector() : a_touchPos);
    if (unit) outline->SetRotation(Quaternion::Look(a_touchPos - PlaceOf(*unit)));
  }
}

// --- RectangleShape ---

RectangleShape::RectangleShape(Ref<CombatPower> a_power, AttachRule a_rule, float a_width, float a_distance)
    : Shape(std::move(a_power), a_rule), m_width(a_width), m_distance(a_distance) {
  const GameInstance* game = Current::Game();
  if (a_distance < 0 && game && game->CurrentTown) {
    m_distance = static_cast<float>(game->CurrentTown->Data->Columns()) * TILE;
  }
}

void RectangleShape::CreateUserShape(TargetableInstance* a_unit) {
  if (m_attachRule == AttachRule::CenterOnUser && !a_unit) return;
  SceneObject* outline = AssetCacher::Get().InstantiateSceneObject(DEPLOYMENT_CENTER_TID);
  if (!outline) return;
  outline->SetLocalScale({m_width / TILE, m_distance / TILE, 1});
  m_shapeObjects.push_back({a_unit, outline});
}

void RectangleShape::UpdatePosition(const Vector3& a_touchPos) {
  for (const auto& [unit, outline] : m_shapeObjects) {
    if (!outline) continue;
    Vector3 place = a_touchPos;
    if (unit) {
      const Vector3 towards = a_touchPos - PlaceOf(*unit);
      if (m_attachRule == AttachRule::CenterOnUser) place = unit->Position().ToVector();
      if (m_attachRule == AttachRule::InFrontOfUser) {
        place = PlaceOf(*unit) + towards.Normalized() * (m_distance / 2);  // the rectangle starts at the unit
      }
      const Vector3 angles = Quaternion::Look(towards).ToEuler();
      outline->SetRotation(Quaternion::FromEuler({ROTATION_X_OFFSET, angles.y, angles.z}));
    }
    outline->SetPosition(place);
  }
}

}  // namespace qorv
