#pragma once

#include <string>

namespace Platform {

class GameObject;
class Scene;

// Writes a live tree as text, in the format that ParseContent describes. The text contains the
// fields that scenes can set and that differ from a new object's. Reading it gives the same tree.
// So empty references are written, too, because the reader would fill them in otherwise.
std::string WriteTree(const GameObject& root);
std::string WriteTree(const Scene& scene);

}  // namespace Platform
