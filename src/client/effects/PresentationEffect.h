// Base of the effects that show something of a fight: a combat effect of its own, stepped once a tick beside those that
// change the battle. It only reads them. It takes its objects (QorvEffect) from their pools and is done when all of
// them went back.
//
// The kinds stand in PointEffects.h and TravellingEffects.h; EffectViews makes them from their descriptions.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "simulation/effects/CombatEffect.h"
#include "simulation/effects/presentation/PresentationEffectInfo.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"
#include "simulation/ports/EffectViewPort.h"

namespace qorv {

class GameEventParticipant;
class QorvEffect;
class SceneObject;
class TargetableInstance;

class PresentationEffect : public CombatEffect {
 public:
  static constexpr const char* NO_NODE_ATTACH = "No_Node_Attach";
  static constexpr const char* IMPACT_NODE = "ImpactNode";

  // Where one side of the effect is.
  class PositionProvider : public qorv::PositionProvider {
   public:
    // Of several places of that name the nearest to the location; may be none.
    virtual SceneObject* GetTransform(const std::string& a_attachToNode, Vector3 a_location) const = 0;
    virtual Vector3 GetStartPosition() const = 0;
    virtual Vector3 GetPosition(const std::string& a_attachToNode, Vector3 a_location) const = 0;
    virtual Vector3 GetGroundPosition() const = 0;
  };

  PresentationEffect(PresentationEffectInfo& a_info, GameEventParticipant& a_participant);
  ~PresentationEffect() override;

  void DestroyEarly() override;
  bool CanBeDestroyed() override;

  static Ref<PositionProvider> NewDefaultProvider(TargetableInstance& a_instance);

 protected:
  struct SpawnInfo {
    int32_t templateID = 0;
    std::string node = {};
    bool parentToNode = false;
    Vector3 offset = {};                 // in the node's own space where there is one
    std::optional<float> duration = {};  // seconds; none: until it is told
    PositionProvider* lookTarget = nullptr;
  };
  // That of the description's main object.
  SpawnInfo MainSpawn() const;
  QorvEffect* SpawnEffect(const PositionProvider& a_provider, Vector3 a_location, const SpawnInfo& a_spawn);
  QorvEffect* SpawnEffect(const PositionProvider& a_provider, const SpawnInfo& a_spawn) {
    return SpawnEffect(a_provider, a_provider.GetStartPosition(), a_spawn);
  }
  QorvEffect* SpawnEffect(Vector3 a_position, int32_t a_templateID, float a_duration);

  virtual void OnObjectReturnedToPool(QorvEffect* a_object);
  bool IsCatchingUp() const;
  bool IsPostCombat() const;

  const Ref<PresentationEffectInfo> m_description;
  const Ref<GameEventParticipant> m_participant;
  Ref<TargetableInstance> m_target;  // on the side where it starts; may be none
  std::vector<Ref<QorvEffect>> m_spawnedEffects;
  Ref<PositionProvider> m_originPositionProvider;  // without one it never starts
  Ref<PositionProvider> m_targetPositionProvider;

 private:
  QorvEffect* SpawnEffectObject(int32_t a_templateID, Vector3 a_position, std::optional<float> a_duration);
  Ref<PositionProvider> FindProvider(CombatResultTargetSelector a_side, Ref<PositionProvider> a_other) const;
};

}  // namespace qorv
