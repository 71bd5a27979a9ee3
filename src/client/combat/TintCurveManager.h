// Holds the authored tint curves and their priorities, and moves every active behaviour on once a frame.
#pragma once

#include "client/combat/TintCurve.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class TintCurveBehaviour;

class TintCurveManager final : public MonoSingleton<TintCurveManager> {
  QORV_TYPE(TintCurveManager, MonoSingleton<TintCurveManager>)
 public:
  TintCurveManager();
  ~TintCurveManager() override;

  void RegisterTintable(TintCurveBehaviour& a_behaviour);
  void UnregisterTintable(TintCurveBehaviour& a_behaviour);

  bool CheckCurveExists(std::string_view a_name) const { return GetCurve(a_name) != nullptr; }
  TintCurve* GetCurve(std::string_view a_name) const;
  bool CheckPriorityListExists(std::string_view a_name) const { return GetList(a_name) != nullptr; }
  TintCurvePriorityList* GetList(std::string_view a_name) const;
  const TintCurve* ComparePriority(std::string_view a_listName, const TintCurve& a_curve1,
                                   const TintCurve& a_curve2) const;

  static constexpr int c_frameOrder = 100;  // after all that asks for tints
  bool DestroyGameObjectOnQuit() const override { return false; }
  void OnLateFrame() override;

 private:
  // Set in the content.
  std::vector<Ref<TintCurve>> m_tintCurveList;
  std::vector<Ref<TintCurvePriorityList>> m_curvePriorityList;

  std::vector<TintCurveBehaviour*> m_tintables;  // those that are shown, in the order of registration
};

}  // namespace qorv
