// Tints the renderers of an object. Only one curve is visible at a time. Curves without a duration are suspended while
// a curve with a higher priority is active.
//
//   tint->SetActiveCurve("Stun", -1);          // until it is stopped
//   tint->StopTintCurveByName("Stun");
//   tint->SetActiveCurve("MarkerTap", 1);      // for one second
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/view/Material.h"

namespace qorv {

class Drawn;
class TintCurve;

// A renderer with its original material properties.
class TintRenderer final : public Object {
  QORV_TYPE(TintRenderer, Object)
 public:
  TintRenderer();
  ~TintRenderer() override;

  void Init();
  bool IsValid() const;
  void SetTintColor(std::string_view a_property, Color a_color);
  void SetTintValue(std::string_view a_property, float a_amount);
  void SetTextureVector(std::string_view a_property, Vector4 a_vector);
  void ResetRenderer();
  Color GetDefaultColor(std::string_view a_property) const;
  Vector4 GetDefaultTextureVector(std::string_view a_property) const;

 private:
  // Set by the .tree file.
  Ref<Drawn> m_renderer;

  Overrides m_defaultPropBlock;
  Overrides m_propBlock;
};

class TintRenderBehaviour : public Component {
  QORV_TYPE(TintRenderBehaviour, Component)
 public:
  TintRenderBehaviour();
  ~TintRenderBehaviour() override;

  void SetTintColor(Color a_color);
  void SetTintValue(float a_amount);
  void ResetRenderers();

  void OnCreated() override;

 protected:
  // Set by the .tree file.
  std::string tintColor = "_tintColor";
  std::string tintAmount = "_tintAmount";
  Ref<SceneObject> m_startingComponentSearchPoint;
  std::vector<Ref<TintRenderer>> m_renderers;
};

class TintCurveBehaviour : public TintRenderBehaviour {
  QORV_TYPE(TintCurveBehaviour, TintRenderBehaviour)
 public:
  static constexpr std::string_view DEFAULT_TINT_PRIORITY = "CitizenIdentifier";

  TintCurveBehaviour();
  ~TintCurveBehaviour() override;

  // a_duration is in seconds; if it is negative, the curve is active until it is stopped. Unknown names are ignored.
  void SetActiveCurve(std::string_view a_name, float a_duration);
  void ExtendCurrentTintCurve(float a_duration);
  void StopCurrentTintCurve();
  void StopTintCurveByName(std::string_view a_name);
  bool IsTintCurvePlayingOrSuspended(std::string_view a_name) const;
  void Reset();
  void StartCurrentCurve();
  void UpdateTint(float a_frameTime);
  float DeltaTime() const { return m_deltaTime; }
  void SetDeltaTime(float a_seconds) { m_deltaTime = a_seconds; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void StartCurve(Ref<TintCurve> a_curve, float a_duration);

  // Set by the .tree file.
  std::string m_tintPriorityListName{DEFAULT_TINT_PRIORITY};

  Ref<TintCurve> m_currentTintCurve;
  float m_totalDuration = 0;                          // negative: until it is stopped
  float m_deltaTime = 0;                              // seconds since the start of the curve
  std::vector<Ref<TintCurve>> m_suspendedTintCurves;  // next curve to resume first
};

}  // namespace qorv
