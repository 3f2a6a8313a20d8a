#pragma once

namespace Brannick::Core::Battle {

template <typename Thing>
class IResist {
 public:
  virtual ~IResist() = default;
  virtual bool IsMatch(const Thing& thing) const = 0;
  // May draw a random number.
  virtual bool CanResist(const Thing& thing) const = 0;
};

template <typename Thing>
class IResists {
 public:
  virtual ~IResists() = default;
  virtual bool CanResist(const Thing& thing) const = 0;
};

}  // namespace Brannick::Core::Battle
