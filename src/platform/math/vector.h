#pragma once

// Small types for geometry and colours.
namespace Platform {

struct Vector2 {
  float X = 0;
  float Y = 0;

  constexpr Vector2& operator+=(Vector2 other) { return *this = *this + other; }
  constexpr Vector2& operator-=(Vector2 other) { return *this = *this - other; }
  friend constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.X + b.X, a.Y + b.Y}; }
  friend constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.X - b.X, a.Y - b.Y}; }
  friend constexpr Vector2 operator-(Vector2 a) { return {-a.X, -a.Y}; }
  friend constexpr Vector2 operator*(Vector2 a, float factor) {
    return {a.X * factor, a.Y * factor};
  }
  friend constexpr Vector2 operator*(float factor, Vector2 a) { return a * factor; }
  friend constexpr Vector2 operator/(Vector2 a, float divisor) {
    return {a.X / divisor, a.Y / divisor};
  }
  constexpr bool operator==(const Vector2&) const = default;

  float Length() const;
};

// Multiplies component by component.
constexpr Vector2 Multiply(Vector2 a, Vector2 b) {
  return {a.X * b.X, a.Y * b.Y};
}

struct Vector3 {
  float X = 0;
  float Y = 0;
  float Z = 0;

  constexpr Vector3() = default;
  constexpr Vector3(float x, float y, float z = 0) : X(x), Y(y), Z(z) {}
  constexpr Vector3(Vector2 flat, float z = 0) : X(flat.X), Y(flat.Y), Z(z) {}

  // Drops Z, which is the view axis.
  constexpr Vector2 Flat() const { return {X, Y}; }

  constexpr Vector3& operator+=(const Vector3& other) { return *this = *this + other; }
  constexpr Vector3& operator-=(const Vector3& other) { return *this = *this - other; }
  friend constexpr Vector3 operator+(const Vector3& a, const Vector3& b) {
    return {a.X + b.X, a.Y + b.Y, a.Z + b.Z};
  }
  friend constexpr Vector3 operator-(const Vector3& a, const Vector3& b) {
    return {a.X - b.X, a.Y - b.Y, a.Z - b.Z};
  }
  friend constexpr Vector3 operator*(const Vector3& a, float factor) {
    return {a.X * factor, a.Y * factor, a.Z * factor};
  }
  friend constexpr Vector3 operator*(float factor, const Vector3& a) { return a * factor; }
  friend constexpr Vector3 operator/(const Vector3& a, float divisor) {
    return {a.X / divisor, a.Y / divisor, a.Z / divisor};
  }
  constexpr bool operator==(const Vector3&) const = default;

  float Length() const;
};

// Channels from 0 to 1.
struct Color {
  float R = 1;
  float G = 1;
  float B = 1;
  float A = 1;

  constexpr bool operator==(const Color&) const = default;
  constexpr Color operator*(const Color& tint) const {
    return {R * tint.R, G * tint.G, B * tint.B, A * tint.A};
  }
  constexpr Color operator*(float factor) const {
    return *this * Color{factor, factor, factor, factor};
  }
};

// A rectangle. X and Y are its lower left corner.
struct Rect {
  float X = 0;
  float Y = 0;
  float Width = 0;
  float Height = 0;

  constexpr float Right() const { return X + Width; }
  constexpr float Top() const { return Y + Height; }
  constexpr Vector2 Center() const { return {X + Width / 2, Y + Height / 2}; }
  constexpr Vector2 Size() const { return {Width, Height}; }
  // The lower and the left edge belong to the rectangle, the others don't.
  constexpr bool Contains(Vector2 point) const {
    return point.X >= X && point.X < Right() && point.Y >= Y && point.Y < Top();
  }
  // Rectangles that only touch don't overlap.
  constexpr bool Overlaps(const Rect& other) const {
    return X < other.Right() && other.X < Right() && Y < other.Top() && other.Y < Top();
  }
  constexpr bool operator==(const Rect&) const = default;
};

constexpr float Lerp(float from, float to, float progress) {
  return from + (to - from) * progress;
}
constexpr Vector2 Lerp(Vector2 from, Vector2 to, float progress) {
  return from + (to - from) * progress;
}
constexpr Vector3 Lerp(const Vector3& from, const Vector3& to, float progress) {
  return from + (to - from) * progress;
}
constexpr Color Lerp(const Color& from, const Color& to, float progress) {
  return {Lerp(from.R, to.R, progress), Lerp(from.G, to.G, progress), Lerp(from.B, to.B, progress),
          Lerp(from.A, to.A, progress)};
}

}  // namespace Platform
