#pragma once

#include <string>

// What a designer would send back, a flaw a line: texts that are cut off, that leave their places
// or the screen, and things that cover each other. Empty when all is well. Only what is in view
// counts.
std::string FindFlaws();
