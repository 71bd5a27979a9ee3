// Stores all tint curves and priority lists, and updates the active TintCurveBehaviour components once per frame.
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

  static constexpr int c_frameOrder = 100;  // runs after the components that start tints
  bool DestroyGameObjectOnQuit() const override { return false; }
  void OnLateFrame() override;

 private:
  // Set by the .tree file.
  std::vector<Ref<TintCurve>> m_tintCurveList;
  std::vector<Ref<TintCurvePriorityList>> m_curvePriorityList;

  std::vector<TintCurveBehaviour*> m_tintables;  // enabled components in the order of registration
};

}  // namespace qorv
