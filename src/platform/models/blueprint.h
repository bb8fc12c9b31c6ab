// What a recipe describes, once it is read: bones, shells and what is drawn on them. All places are those of the whole
// model at rest. A "*" in a bone's name stands for "R" at +X and for "L" at -X.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/models/distance_field.h"

namespace Vantrell {

inline constexpr float RecipeUnit = 0.025f;  // in units of the world

// A closed surface with one line of ink around it.
struct Shell {
    struct Marking {
        int Color;
        DistanceField Where;
    };

    std::string Name, Part;
    int Color = 0;  // an index of the palette; from Palette::Size on, of the palette of what is worn
    DistanceField Body;
    std::vector<Marking> Markings;
    bool IsMirrored = false;
    float Ink = 1;        // the width of its line
    float Push = 3;       // how far behind it the line lies, so that it doesn't show on what is close behind
    float PushBelow = 3;  // the same for its underside
    DistanceField Host;   // where it grows out of this, its line fades
    int HostColor = -1;   // which has the same tones on both, so that no seam shows
    float Round = 0;      // how much it is lit like a ball
    float Fine = 1, Rough = 1;
    std::string Wraps;                  // the shell that it is a copy of, and so moves like
    std::vector<DistanceField> Covers;  // what lies within these gets no triangles
    bool IsSeeThrough = false;
    bool IsHatless = false;  // it goes when a hat is put on
    bool IsWorn = false;     // it isn't the wearer's own
};

// A small figure that lies on a shell, such as an eye.
struct Decal {
    enum class Form : uint8_t { Spot, Line, Patch };

    Form Is = Form::Spot;
    std::string Shell, Part;
    int Color = 0;
    Vector3 Origin;
    Quaternion Aim;               // it is thrown onto the shell along this turn of -Z
    std::vector<Vector2> Points;  // from the origin: a spot's middle, a line's curve, a patch's corners
    Vector2 Size;                 // a spot's radii; X is a line's width
    Vector2 Shift;                // of a spot; the same way on both sides, as a glint needs it
    float Turn = 0, Layer = 0;
    bool IsMirrored = false;
    std::string Bone;  // none: it moves like the shell under it
    bool IsWorn = false;
};

struct Blueprint {
    struct Bone {
        std::string Name;
        int Parent = -1;
        Vector3 Offset;  // from the parent, before its size
        float OwnSize = 1;
        Vector3 Turn;           // degrees by which it is posed from the start; solids are placed without it
        bool IsSocket = false;  // what is put on it gets its size
        bool IsHidden = false;  // its scale is 0 until something shows it
        float Spring = 0;       // how far it lags behind, in degrees
        Vector3 Spin;           // degrees a second
        bool IsWorn = false;
    };
    struct Attachment {
        std::string Template, Bone;
        Vector3 Offset;
        bool IsWorn = false;
    };

    std::vector<Bone> Bones;  // parents first
    std::vector<Shell> Shells;
    std::vector<Decal> Decals;
    std::vector<Attachment> Attachments;

    int FindBone(std::string_view name) const;  // -1 when there is none
    Vector3 GetPlace(int bone) const;
    float GetSize(int bone) const;
};

std::string NameOnSide(std::string name, bool isLeft);
// Null when it misses its shell.
std::optional<Vector3> FindPlaceOn(const Shell& shell, const Decal& decal, Vector2 point);

}  // namespace Vantrell
