// Finds out whether the player can see the buttons of a selected building.
#pragma once

namespace qorv {

class SceneObject;

// True if the row of buttons in the middle of a_panel is outside of a_screen, or behind one of its buttons.
// False if there are no buttons, as for most buildings at town level 1.
bool AreButtonsHidden(const SceneObject& a_panel, const SceneObject& a_screen);

}  // namespace qorv
