#pragma once

namespace Ostrel::Core::Utils::UnitTestDetector {

// Whether the program has loaded the unit-test framework. Determined at the first call.
bool IsRunningFromNUnit();

}  // namespace Ostrel::Core::Utils::UnitTestDetector
