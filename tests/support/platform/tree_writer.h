#pragma once

#include <string>

namespace Platform {

class GameObject;
class Scene;

// A live tree as text, in the form that ParseContent describes: what scenes can set and is not as
// it was from the start. Read again it gives the same tree, so references that are empty are
// written too, lest they be filled in.
std::string WriteTree(const GameObject& root);
std::string WriteTree(const Scene& scene);

}  // namespace Platform
