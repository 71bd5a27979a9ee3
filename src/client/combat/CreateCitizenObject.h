// The model of a unit as towns, screens and battles show it, without the view that moves it.
#pragma once

namespace qorv {

class SceneObject;
class UnitOffsetSettings;
class UnitTemplate;

// In town units wear other clothes than in battle: forced, or where the player is at home or on the map. None when the
// unit has no model, and for one that is no citizen unless these are allowed. Out of its pool, or a copy that the
// caller destroys.
UnitOffsetSettings* CreateCitizenObject(const UnitTemplate& a_template, SceneObject* a_parent, bool a_forceTownPrefab,
                                        bool a_allowNonCitizen, bool a_usePool);

}  // namespace qorv
