// Base class of the visual effects of a battle. Updated once per tick, like the combat effects that change the battle,
// but only reads the state of the battle. Takes its objects (QorvEffect) from pools. It is finished when all of them
// were returned.
//
// The subclasses are in PointEffects.h and TravellingEffects.h. EffectViews creates them from their descriptions.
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

  // Provides the positions of the origin or the target of an effect.
  class PositionProvider : public qorv::PositionProvider {
   public:
    // Returns the node with that name. If there are several, returns the one nearest to a_location. May return null.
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
    Vector3 offset = {};                 // relative to the node, if there is one
    std::optional<float> duration = {};  // seconds; 0 or less: 2; std::nullopt: until QorvEffect::Collect is called
    PositionProvider* lookTarget = nullptr;
  };
  // Returns the values for the main object of the description.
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
  Ref<TargetableInstance> m_target;  // the instance at the origin of the effect; may be null
  std::vector<Ref<QorvEffect>> m_spawnedEffects;
  Ref<PositionProvider> m_originPositionProvider;  // if null, the effect never starts
  Ref<PositionProvider> m_targetPositionProvider;

 private:
  QorvEffect* SpawnEffectObject(int32_t a_templateID, Vector3 a_position, std::optional<float> a_duration);
  Ref<PositionProvider> FindProvider(CombatResultTargetSelector a_side, Ref<PositionProvider> a_other) const;
};

}  // namespace qorv
