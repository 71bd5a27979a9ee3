// Outlines on the ground that show the area of effect while the player aims a power. There is one outline for each unit
// that uses the power, or a single one under the finger. Usage:
//
//   m_shapes = Shape::InitializeTargetIndicators(power);
//   for (const Ref<Shape>& shape : m_shapes) shape->UpdatePosition(point);
//   if (!shape->HasUsers()) ...               // all units that could use the power are dead
//   shape->Destroy();
#pragma once

#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/Vectors.h"
#include "simulation/combat/powers/CombatPower.h"

namespace qorv {

class SceneObject;
class TargetableInstance;

struct UserShape {
  Ref<TargetableInstance> m_target;  // null if the outline belongs to no unit
  Ref<SceneObject> m_shapeObject;
};

class Shape : public Object {
  QORV_TYPE(Shape, Object)
 public:
  using AttachRule = CombatPower::AttachRule;

  ~Shape() override;

  // Creates the shapes for the effects of the power in the current battle. Returns an empty list if the power is not
  // aimed.
  static std::vector<Ref<Shape>> InitializeTargetIndicators(Ref<CombatPower> a_power);

  virtual const std::vector<UserShape>& CreateShape();
  virtual void UpdatePosition(const Vector3& a_touchPos) = 0;
  virtual void Destroy();
  bool HasUsers();  // also removes the outlines of dead units

  CombatPower& ActivePower() const { return *m_power; }
  const std::vector<UserShape>& ShapeObjects() const { return m_shapeObjects; }

 protected:
  Shape(Ref<CombatPower> a_power, AttachRule a_rule);
  virtual void CreateUserShape(TargetableInstance* a_unit) = 0;
  void DestroyUserShape(size_t a_index);

  Ref<CombatPower> m_power;
  std::vector<UserShape> m_shapeObjects;
  AttachRule m_attachRule;
};

class CircleShape final : public Shape {
  QORV_TYPE(CircleShape, Shape)
 public:
  CircleShape(Ref<CombatPower> a_power, AttachRule a_rule, float a_radius);
  void UpdatePosition(const Vector3& a_touchPos) override;

 private:
  void CreateUserShape(TargetableInstance* a_unit) override;

  float m_radius;
};

class RectangleShape final : public Shape {
  QORV_TYPE(RectangleShape, Shape)
 public:
  static constexpr float ROTATION_X_OFFSET = -90;
  static constexpr int32_t DEPLOYMENT_CENTER_TID = 42331167;

  // a_distance: length in world units; negative: the width of the town.
  RectangleShape(Ref<CombatPower> a_power, AttachRule a_rule, float a_width, float a_distance);
  void UpdatePosition(const Vector3& a_touchPos) override;

 private:
  void CreateUserShape(TargetableInstance* a_unit) override;

  float m_width;
  float m_distance;
};

}  // namespace qorv
