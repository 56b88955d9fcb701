#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace Lark::Stage {

// Points, sizes and directions. Y grows upwards everywhere on the stage.
struct Vec2 {
    float X = 0;
    float Y = 0;

    float operator[](int axis) const { return axis == 0 ? X : Y; }
    float& operator[](int axis) { return axis == 0 ? X : Y; }
    float Length() const { return std::hypot(X, Y); }

    friend constexpr bool operator==(Vec2, Vec2) = default;
    friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.X + b.X, a.Y + b.Y}; }
    friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.X - b.X, a.Y - b.Y}; }
    friend constexpr Vec2 operator-(Vec2 a) { return {-a.X, -a.Y}; }
    friend constexpr Vec2 operator*(Vec2 a, Vec2 b) { return {a.X * b.X, a.Y * b.Y}; }
    friend constexpr Vec2 operator*(Vec2 a, float s) { return {a.X * s, a.Y * s}; }
    friend constexpr Vec2 operator/(Vec2 a, float s) { return {a.X / s, a.Y / s}; }
    Vec2& operator+=(Vec2 b) { return *this = *this + b; }
    Vec2& operator-=(Vec2 b) { return *this = *this - b; }
};

struct Vec3 {
    float X = 0;
    float Y = 0;
    float Z = 0;

    friend constexpr bool operator==(Vec3, Vec3) = default;
    friend constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
    friend constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
    friend constexpr Vec3 operator*(Vec3 a, float s) { return {a.X * s, a.Y * s, a.Z * s}; }
};

// A box given by its lower left corner and its size.
struct Rect {
    float X = 0;
    float Y = 0;
    float Width = 0;
    float Height = 0;

    constexpr float Left() const { return X; }
    constexpr float Right() const { return X + Width; }
    constexpr float Bottom() const { return Y; }
    constexpr float Top() const { return Y + Height; }
    constexpr Vec2 Min() const { return {X, Y}; }
    constexpr Vec2 Max() const { return {X + Width, Y + Height}; }
    constexpr Vec2 Size() const { return {Width, Height}; }
    constexpr Vec2 Center() const { return {X + Width / 2, Y + Height / 2}; }

    // The left and bottom edge belong to it, the right and top edge don't.
    constexpr bool Contains(Vec2 point) const
    {
        return point.X >= X && point.X < Right() && point.Y >= Y && point.Y < Top();
    }
    constexpr bool Overlaps(Rect const& other) const
    {
        return other.X < Right() && X < other.Right() && other.Y < Top() && Y < other.Top();
    }

    static constexpr Rect FromCorners(Vec2 min, Vec2 max) { return {min.X, min.Y, max.X - min.X, max.Y - min.Y}; }
    static Rect Intersection(Rect const& a, Rect const& b)
    {
        Vec2 const min{std::max(a.X, b.X), std::max(a.Y, b.Y)};
        Vec2 const max{std::min(a.Right(), b.Right()), std::min(a.Top(), b.Top())};
        return {min.X, min.Y, std::max(0.f, max.X - min.X), std::max(0.f, max.Y - min.Y)};
    }

    friend constexpr bool operator==(Rect const&, Rect const&) = default;
};

// Space kept free inside the edges of a box, or the parts of a picture that keep their size when it is stretched.
struct Edges {
    float Left = 0;
    float Right = 0;
    float Top = 0;
    float Bottom = 0;

    constexpr float Horizontal() const { return Left + Right; }
    constexpr float Vertical() const { return Top + Bottom; }
    friend constexpr bool operator==(Edges const&, Edges const&) = default;
};

// Maps points of one node into another: x' = A x + C y + Tx, y' = B x + D y + Ty.
struct Affine {
    float A = 1, B = 0, C = 0, D = 1, Tx = 0, Ty = 0;

    constexpr Vec2 Apply(Vec2 p) const { return {A * p.X + C * p.Y + Tx, B * p.X + D * p.Y + Ty}; }
    constexpr Vec2 ApplyDirection(Vec2 d) const { return {A * d.X + C * d.Y, B * d.X + D * d.Y}; }
    constexpr bool IsAxisAligned() const { return B == 0 && C == 0; }
    constexpr float Determinant() const { return A * D - B * C; }

    // A flattened node has no inverse; its points then all map to the origin.
    constexpr Affine Inverse() const
    {
        auto const determinant = Determinant();
        if (determinant == 0)
            return {0, 0, 0, 0, 0, 0};
        Affine result{D / determinant, -B / determinant, -C / determinant, A / determinant, 0, 0};
        auto const offset = result.ApplyDirection({Tx, Ty});
        result.Tx = -offset.X;
        result.Ty = -offset.Y;
        return result;
    }

    // First the inner map, then the outer one.
    friend constexpr Affine operator*(Affine const& outer, Affine const& inner)
    {
        auto const x = outer.ApplyDirection({inner.A, inner.B});
        auto const y = outer.ApplyDirection({inner.C, inner.D});
        auto const t = outer.Apply({inner.Tx, inner.Ty});
        return {x.X, x.Y, y.X, y.Y, t.X, t.Y};
    }
    friend constexpr bool operator==(Affine const&, Affine const&) = default;
};

constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }
constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }

}
