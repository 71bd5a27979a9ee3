// Creates the model of a unit, without the UnitRenderBehavior that controls it.
#pragma once

namespace qorv {

class SceneObject;
class UnitOffsetSettings;
class UnitTemplate;

// Units have different models for the town and for battles. Uses the town model if a_forceTownPrefab is true, or if the
// player is at home or on the map. Returns null if the unit has no model, or if it is not a citizen and
// a_allowNonCitizen is false. If a_usePool is false, the caller must destroy the object.
UnitOffsetSettings* CreateCitizenObject(const UnitTemplate& a_template, SceneObject* a_parent, bool a_forceTownPrefab,
                                        bool a_allowNonCitizen, bool a_usePool);

}  // namespace qorv
