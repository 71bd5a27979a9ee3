// What can be said about the looks of screens without looking.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace qorv {

class SceneObject;

// Of all that is seen on screens: where it lies, its colours and texts. What turns for ever does not count.
uint64_t ChecksumOfLooks();
// An animator plays something that has an end: calls may follow that nobody sees coming.
bool IsAnythingAnimated();

// "List/Row" for "List/Row(Clone)".
std::string WithoutCopies(std::string a_path);
// The names of those that are open, "ArsenalUI".
std::vector<std::string> OpenScreens();

// Texts that are cut, buttons that are lower than a finger needs, and what stands too near to an edge of the display.
std::vector<std::string> FaultsOfLooks(SceneObject& a_screen);

// As in a language that needs half as many letters again; numbers stay.
void LengthenTexts(SceneObject& a_screen);

}  // namespace qorv
