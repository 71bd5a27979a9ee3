// Finds out whether the player can see the buttons of a selected building.
#pragma once

namespace qorv {

class SceneObject;

// True if a visible button of a_screen overlaps the row of buttons in the middle of a_panel.
bool AreButtonsCovered(const SceneObject& a_panel, const SceneObject& a_screen);

}  // namespace qorv
