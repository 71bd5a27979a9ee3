// The text form of trees and scenes:
//
//   { "id": 1344760248, "name": "Hint", "active": false, "tag": "Untagged", "layer": "UI",
//     "place": {"at": [0, 12, 0], "turn": [0, 90, 0], "scale": 1},
//     "rect":  {"anchors": [0, 0, 1, 1], "pivot": [0.5, 0.5], "at": [0, 0], "size": [-20, 64]},
//     "parts": [ {"type": "HintView", "m_title": "#Title/Label", "m_icon": "@Icons/hint"} ],
//     "children": [ {"name": "Title", "parts": [{"type": "Label", "text": "?"}]},
//                   {"use": "@Common/CloseButton", "name": "Close", "set": {"#Icon/Picture.color": [1, 0, 0, 1]}} ] }
//
// The anchors are those of the lower left and the upper right corner; two numbers hold both at one point.
//
// "use" puts a copy of another tree there, "set" changes fields of it. Its inner objects get children of their own by
// their paths, so that a window frame is authored once and filled by whoever uses it:
//
//   { "use": "@Stock/Window", "set": {"#Title/Label.text": "Shop"}, "children": {"#Body": [ ... ], "#Foot": [ ... ]} }
//
// A scene is a list of trees; "#" then starts
// above them: "#HUD/Bar". Field values: ContentReader.h.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace qorv {

class Json;
struct ContentFile;

// Throw when anything is wrong; nothing of it is left then.
Ref<EngineObject> ReadTreeFile(const ContentFile& a_file);
Ref<SceneObject> ReadTree(const Json& a_json, const std::string& a_name);
std::vector<Ref<SceneObject>> ReadSceneFile(const ContentFile& a_file);

}  // namespace qorv
