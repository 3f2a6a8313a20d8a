#pragma once

#include <string>

// Returns the flaws of what is visible on the screen, one per line: texts that are cut off, that
// leave the screen, or that cover each other. Empty if there is none.
std::string FindFlaws();
