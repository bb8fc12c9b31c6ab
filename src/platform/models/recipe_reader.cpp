/*
 * Turns a list of parsed statements into a blueprint of bones, shells, decals and attachments, and
 * into the colour swatches they point to by index. Read finds each verb in a table and hands the
 * statement to one method, which takes away the parts it understands, so that ExpectEnd can refuse
 * the rest. Order matters: the reader remembers the part, shell and bone named last and whether a
 * marking is open, and later statements fall back on these. Solids, curves and copies end in Add,
 * which puts them in the current shell's body or its latest marking. ReadWorn runs the same table
 * with a flag that marks new things as worn and keeps their colours in a second list.
 */
#include "platform/models/recipe_reader.h"

#include <algorithm>

#include "foundation/format.h"
#include "platform/scenes/data_check.h"

namespace Vantrell {

namespace {

int FindSwatch(const std::vector<Swatch>& swatches, const std::string& name) {
    const auto found = std::ranges::find(swatches, name, &Swatch::Name);
    return found == swatches.end() ? -1 : static_cast<int>(found - swatches.begin());
}

// The hex digits come without their "#", since that sign would begin a comment in the recipe.
Color ToColor(const std::string& hex, const Statement& statement) {
    const auto color = Color::FromHex('#' + hex);
    if (!color) statement.Fail(Format("\"{0}\" is no colour", hex));
    return *color;
}

// Zero is refused as well, because a cone's way is divided by the squash in ReadSolid.
void ExpectPositive(Vector3 sizes, const Statement& statement) {
    if (sizes.X <= 0 || sizes.Y <= 0 || sizes.Z <= 0) statement.Fail("sizes must be above 0");
}

}  // namespace

void RecipeReader::Read(std::span<const Statement> statements) {
    using Reading = void (RecipeReader::*)(Statement&);
    // Verbs that share a method are told apart there by statement.Verb. The last branch of
    // ReadSolid takes whatever isn't a ball, box or ring for a cone.
    static const std::map<std::string, Reading> verbs{
        {"colors", &RecipeReader::ReadColors}, {"glow", &RecipeReader::ReadGlow},
        {"bone", &RecipeReader::ReadBone},     {"attach", &RecipeReader::ReadAttachment},
        {"part", &RecipeReader::ReadPart},     {"shell", &RecipeReader::ReadShell},
        {"on", &RecipeReader::ReadOn},         {"drop", &RecipeReader::ReadDrop},
        {"paint", &RecipeReader::ReadPaint},   {"copy", &RecipeReader::ReadCopy},
        {"ball", &RecipeReader::ReadSolid},    {"box", &RecipeReader::ReadSolid},
        {"ring", &RecipeReader::ReadSolid},    {"cone", &RecipeReader::ReadSolid},
        {"limb", &RecipeReader::ReadSolid},    {"spot", &RecipeReader::ReadDecal},
        {"curve", &RecipeReader::ReadCurve},   {"line", &RecipeReader::ReadDecal},
        {"patch", &RecipeReader::ReadDecal},
    };
    // A copy, because the methods take the statement apart and the caller's span is const.
    for (Statement statement : statements) {
        const auto verb = verbs.find(statement.Verb);
        if (verb == verbs.end()) statement.Fail(Format("\"{0}\" is unknown", statement.Verb));
        (this->*verb->second)(statement);
        statement.ExpectEnd();
    }
}

void RecipeReader::ReadWorn(std::span<const Statement> statements) {
    // Nothing sets this back, so the wearer has to be read before, not after.
    _isWorn = true;
    Read(statements);
}

// Colours

void RecipeReader::ReadColors(Statement& statement) {
    std::vector<Swatch>& colors = GetOwnColors();
    // Emptying the options here keeps ExpectEnd from taking them for leftovers.
    for (const auto& [name, tones] : std::exchange(statement.Options, {})) {
        // A known name gets new tones in its old place, so indices already held by shells and
        // decals stay right.
        if (FindSwatch(colors, name) < 0) colors.push_back({name});
        Swatch& swatch = colors[FindSwatch(colors, name)];
        // "AA5500/FFFFFF" gives two tones. Without a "/", find returns npos: the first substr
        // takes the whole text, and npos + 1 wraps to 0, so the second does too and both tones are
        // equal.
        swatch.Top = ToColor(tones.substr(0, tones.find('/')), statement);
        swatch.Bottom = ToColor(tones.substr(tones.find('/') + 1), statement);
    }
    // The limit holds for each list on its own. It keeps the wearer's indices below Palette::Size,
    // where TakeColor lets the worn ones begin.
    if (colors.size() > Palette::Size) statement.Fail(Format("a palette has room for {0} colours", Palette::Size));
}

void RecipeReader::ReadGlow(Statement& statement) {
    for (const std::string& name : std::exchange(statement.Words, {})) {
        const int color = FindSwatch(GetOwnColors(), name);
        if (color < 0) statement.Fail("there is no colour " + name);
        GetOwnColors()[color].Glows = true;
    }
}

// Worn colours are searched first and so hide the wearer's colours of the same name. Their index
// is shifted by Palette::Size: the third worn colour is Palette::Size + 2.
int RecipeReader::TakeColor(Statement& statement) const {
    const std::string name = statement.TakeWord("a colour");
    if (const int worn = FindSwatch(WornColors, name); worn >= 0) return Palette::Size + worn;
    const int own = FindSwatch(Colors, name);
    if (own < 0) statement.Fail("there is no colour " + name);
    return own;
}

// Bones

void RecipeReader::ReadBone(Statement& statement) {
    // Flags are words too, so they must be taken before the name, or "socket" could be read as
    // one.
    const bool isSocket = statement.TakeFlag("socket"), isHidden = statement.TakeFlag("hidden");
    const std::string name = statement.TakeWord("a name");
    const std::string parent = statement.Words.empty() ? "" : statement.TakeWord("a parent");
    // A "*" in the name stands for a pair of bones. Whether the pair is new is judged by the side
    // that isn't left.
    const bool isNew = Made.FindBone(NameOnSide(name, false)) < 0;
    // Only the very first bone may lack a parent. Later, an unknown name without one counts as a
    // mistake in the name.
    if (isNew && parent.empty() && !Made.Bones.empty()) statement.Fail("there is no bone " + name);
    if (!isNew && !parent.empty()) statement.Fail(name + " has a parent already");

    // A known bone starts from its present values, so a second statement changes just what it
    // mentions.
    Blueprint::Bone bone = isNew ? Blueprint::Bone{.IsWorn = _isWorn} : Made.Bones[GetBone(name, statement)];
    if (!statement.Numbers.empty()) bone.Offset = statement.TakeThree();
    bone.OwnSize = statement.TakeOption("size", bone.OwnSize);
    bone.Turn = statement.TakeOption("turn", bone.Turn);
    bone.Spring = statement.TakeOption("spring", bone.Spring);
    bone.Spin = statement.TakeOption("spin", bone.Spin);
    // A later statement can switch these two on but not off.
    bone.IsSocket |= isSocket;
    bone.IsHidden |= isHidden;
    for (const bool isLeft : {false, true}) {
        if (isLeft && name.find('*') == name.npos) break;
        if (isLeft) {
            // The second pass mirrors across X what the first one stored, so the order of the
            // sides matters. An offset of 5 2 1 becomes -5 2 1, and a turn of 10 20 30 becomes 10
            // -20 -30.
            bone.Offset.X *= -1;
            bone.Turn = bone.Turn * Vector3(1, -1, -1);
        }
        bone.Name = NameOnSide(name, isLeft);
        if (isNew) {
            // The parent must be there already, so in Bones a parent stands before its children;
            // -1 marks the root.
            bone.Parent = parent.empty() ? -1 : GetBone(NameOnSide(parent, isLeft), statement);
            Made.Bones.push_back(bone);
        } else {
            Blueprint::Bone& known = Made.Bones[GetBone(bone.Name, statement)];
            // The values were copied from the other side's bone, parent included. Without this
            // line, a left bone would move over to the right one's parent.
            bone.Parent = known.Parent;
            known = bone;
        }
    }
}

// Demands both sides of a starred name, then returns the one that isn't left. An empty name means
// that no statement has named a bone yet.
int RecipeReader::GetBone(const std::string& name, const Statement& statement) const {
    for (const bool isLeft : {true, false}) {
        if (Made.FindBone(NameOnSide(name, isLeft)) >= 0) continue;
        statement.Fail(name.empty() ? statement.Verb + " needs a bone" : "there is no bone " + name);
    }
    return Made.FindBone(NameOnSide(name, false));
}

int RecipeReader::TakeBone(Statement& statement) {
    if (!statement.Words.empty()) _bone = statement.TakeWord("a bone");
    return GetBone(_bone, statement);
}

void RecipeReader::ReadAttachment(Statement& statement) {
    std::string name = statement.TakeWord("a template");
    // Templates are looked up only while data is checked; otherwise an unknown name goes into the
    // blueprint as it is.
    if (IsCheckingData() && !FindTemplate(name)) statement.Fail("there is no template " + name);
    const int bone = GetBone(statement.TakeWord("a bone"), statement);
    const Vector3 offset = statement.Numbers.empty() ? Vector3() : statement.TakeThree();
    // Offsets are written in units of the bone's size, hence the multiplication.
    Made.Attachments.push_back({std::move(name), Made.Bones[bone].Name, offset * Made.GetSize(bone), _isWorn});
}

// Shells

void RecipeReader::ReadPart(Statement& statement) { _part = statement.TakeWord("a name"); }

void RecipeReader::ReadShell(Statement& statement) {
    Shell shell{.Part = _part, .IsWorn = _isWorn};
    shell.IsMirrored = statement.TakeFlag("mirror");
    shell.IsHatless = statement.TakeFlag("hatless");
    shell.Name = statement.TakeWord("a name");
    shell.Color = TakeColor(statement);
    // Undoes the shift that TakeColor gives to worn colours.
    const Swatch& swatch = shell.Color < Palette::Size ? Colors[shell.Color] : WornColors[shell.Color - Palette::Size];
    // Decided once, by the alpha of the top tone, so the colour needs its final tones before the
    // shell is read.
    shell.IsSeeThrough = swatch.Top.A < 1;
    shell.Ink = statement.TakeOption("ink", shell.Ink);
    shell.Push = statement.TakeOption("push", shell.Push);
    // Falls back on the push read just above, so push=2 alone sets both to 2.
    shell.PushBelow = statement.TakeOption("below", shell.Push);
    shell.Round = statement.TakeOption("round", shell.Round);
    shell.Fine = statement.TakeOption("fine", shell.Fine);
    shell.Rough = statement.TakeOption("rough", shell.Rough);
    if (shell.Fine < 0.25f || shell.Fine > 4) statement.Fail("fine goes from 0.25 to 4");
    // The host's body is taken as it stands now, and before Drop, so a shell may be built from the
    // one of the same name that it replaces.
    if (const auto name = statement.TakeOption("from")) {
        shell.Host = GetShell(*name, statement).Body;
        shell.HostColor = GetShell(*name, statement).Color;
    }
    // A shell of the same name goes, along with its decals. This has to come before the push_back,
    // or the new shell would be erased too.
    Drop(shell.Name);
    _shell = shell.Name;
    _isPainting = false;
    Made.Shells.push_back(std::move(shell));
}

void RecipeReader::ReadOn(Statement& statement) {
    const Shell& shell = GetShell(statement.TakeWord("a shell"), statement);
    _shell = shell.Name;
    _isPainting = false;
    // Solids that follow without a bone go to that of the shell's first solid. An empty shell
    // leaves the last bone in force.
    if (!shell.Body.Solids.empty()) _bone = shell.Body.Solids.front().Bone;
}

void RecipeReader::ReadDrop(Statement& statement) {
    while (!statement.Words.empty()) Drop(GetShell(statement.TakeWord("a shell"), statement).Name);
}

// Takes the name by value, because ReadDrop passes the name inside the very shell that is erased
// here.
void RecipeReader::Drop(std::string name) {
    std::erase_if(Made.Decals, [&](const Decal& decal) { return decal.Shell == name; });
    std::erase_if(Made.Shells, [&](const Shell& shell) { return shell.Name == name; });
}

void RecipeReader::ReadPaint(Statement& statement) {
    GetShell(_shell, statement).Markings.push_back({TakeColor(statement)});
    // May be true only while the current shell has a marking, as Add uses the last one unasked.
    // That is why ReadShell and ReadOn reset it.
    _isPainting = true;
}

// The reference points into Made.Shells, so it must not be used after a shell is added or dropped.
Shell& RecipeReader::GetShell(const std::string& name, const Statement& statement) {
    const auto found = std::ranges::find(Made.Shells, name, &Shell::Name);
    if (found != Made.Shells.end()) return *found;
    statement.Fail(name.empty() ? statement.Verb + " needs a shell before it" : "there is no shell " + name);
}

void RecipeReader::Add(const Solid& solid, const Statement& statement) {
    constexpr float longest = 1000;  // a slip of the pen could take all memory
    Shell& shell = GetShell(_shell, statement);
    DistanceField& field = _isPainting ? shell.Markings.back().Where : shell.Body;
    field.Solids.push_back(solid);
    const Bounds bounds = shell.Body.GetBounds();
    // Written as "not below" so that a NaN length fails as well. The body is measured, even when
    // the solid went into a marking.
    if (!bounds.IsEmpty() && !((bounds.Max - bounds.Min).Length() < longest)) statement.Fail("this is too large");
}

void RecipeReader::ReadSolid(Statement& statement) {
    Solid solid;
    solid.IsMirrored = statement.TakeFlag("mirror");
    if (statement.TakeFlag("cut")) solid.Joins = Solid::Joining::Cut;
    if (statement.TakeFlag("keep")) solid.Joins = Solid::Joining::Keep;
    const int bone = TakeBone(statement);
    const float size = Made.GetSize(bone);
    // With a bone at (0, 10, 0) and a size of 2, the numbers 1 2 3 give (2, 14, 6). Both helpers
    // use up numbers, so the order of their calls is the order in the recipe.
    const auto takePlace = [&] { return Made.GetPlace(bone) + statement.TakeThree() * size; };
    const auto takeLength = [&] { return statement.TakeNumber() * size; };

    solid.Bone = _bone;
    solid.Blend = statement.TakeOption("blend", 0.0f) * size;
    solid.Squash = statement.TakeOption("squash", solid.Squash);
    ExpectPositive(solid.Squash, statement);
    // Taken only while painting, so that elsewhere ExpectEnd refuses "repeat".
    if (_isPainting) solid.Repeat = statement.TakeOption("repeat", solid.Repeat) * size;
    const Quaternion turn = Quaternion::FromEuler(statement.TakeOption("turn", Vector3()));
    for (Vector3& axis : solid.Axes) axis = turn * axis;

    const bool isLimb = statement.Verb == "limb";
    solid.Center = isLimb ? Made.GetPlace(bone) : takePlace();
    if (statement.Verb == "ball") {
        const float first = takeLength();
        // One length makes a sphere, three an ellipsoid, and two fail for want of a third. The
        // braces matter: they fix the order of the calls from left to right, which parentheses
        // would not.
        solid.Size =
            statement.Numbers.empty() ? Vector3(first, first, first) : Vector3{first, takeLength(), takeLength()};
        ExpectPositive(solid.Size, statement);
    } else if (statement.Verb == "box") {
        solid.Is = Solid::Form::Box;
        solid.Size = statement.TakeThree() * size;
        solid.Radius = takeLength();
    } else if (statement.Verb == "ring") {
        solid.Is = Solid::Form::Ring;
        solid.Radius = takeLength();
        solid.OtherRadius = takeLength();
    } else {
        solid.Is = Solid::Form::Cone;
        solid.Radius = takeLength();
        // TakeBone has used up the first word, so a limb with just one bone fails here.
        const Vector3 end = isLimb ? Made.GetPlace(GetBone(statement.TakeWord("two bones"), statement)) : takePlace();
        // The way to the end is expressed in the solid's turned axes and divided by its squash.
        // Without a turn, a way of (0, 10, 0) and a squash of (1, 2, 1) store (0, 5, 0).
        const Vector3 way = turn.Inverse() * (end - solid.Center);
        solid.Size = {way.X / solid.Squash.X, way.Y / solid.Squash.Y, way.Z / solid.Squash.Z};
        solid.OtherRadius = takeLength();
    }
    Add(solid, statement);
}

// A Catmull-Rom spline through the balls, as a chain of cones.
void RecipeReader::ReadCurve(Statement& statement) {
    constexpr int conesPerBall = 4;
    Solid cone{.Is = Solid::Form::Cone, .IsMirrored = statement.TakeFlag("mirror")};
    const int bone = TakeBone(statement);
    const float size = Made.GetSize(bone);
    cone.Bone = _bone;
    std::vector<Vector3> places;
    std::vector<float> radii;
    // Each ball takes four numbers and two balls are the least. A count that isn't a multiple of
    // four runs out midway and fails.
    while (places.size() < 2 || !statement.Numbers.empty()) {
        places.push_back(Made.GetPlace(bone) + statement.TakeThree() * size);
        radii.push_back(statement.TakeNumber() * size);
    }
    const int last = static_cast<int>(places.size()) - 1;
    // Step 5 lies at t = 0.25 between balls 1 and 2. Neighbours beyond the ends are clamped to the
    // end balls. At t = 0 the formula gives b and at t = 1 it gives c, so the curve meets every
    // ball; it serves places and radii alike.
    const auto at = [&](const auto& values, int step) {
        const int i = step / conesPerBall;
        const float t = float(step % conesPerBall) / conesPerBall;
        const auto a = values[std::max(i - 1, 0)], b = values[i];
        const auto c = values[std::min(i + 1, last)], d = values[std::min(i + 2, last)];
        return b + (c - a + (a * 2 - b * 5 + c * 4 - d + ((b - c) * 3 + d - a) * t) * t) * (t / 2);
    };
    for (int step = 0; step < last * conesPerBall; ++step) {
        cone.Center = at(places, step);
        // Each cone ends where the next begins, so the chain has no gaps. Three balls make 8
        // cones.
        cone.Size = at(places, step + 1) - cone.Center;
        cone.Radius = at(radii, step);
        cone.OtherRadius = at(radii, step + 1);
        Add(cone, statement);
    }
}

void RecipeReader::ReadCopy(Statement& statement) {
    // A copy, since a shell may be copied into itself, and Add would then grow the list that the
    // loop walks.
    const Shell original = GetShell(statement.TakeWord("a shell"), statement);
    const float grow = statement.TakeOption("grow", 0.0f);
    if (!_isPainting) GetShell(_shell, statement).Wraps = original.Name;
    for (Solid solid : original.Body.Solids) {
        // Cuts get the opposite sign: with grow=1 a joined solid gains 1 and a cut loses 1, so
        // holes narrow while the rest swells.
        solid.Grow += solid.Joins == Solid::Joining::Cut ? -grow : grow;
        // The original's mirroring moves to its solids, unless the shell that receives them is
        // mirrored itself.
        solid.IsMirrored |= original.IsMirrored && !GetShell(_shell, statement).IsMirrored;
        Add(solid, statement);
    }
}

void RecipeReader::ReadDecal(Statement& statement) {
    Decal decal{.Shell = _shell, .Part = _part, .IsWorn = _isWorn};
    decal.IsMirrored = statement.TakeFlag("mirror");
    decal.Color = TakeColor(statement);
    const int bone = TakeBone(statement);
    const float size = Made.GetSize(bone);
    decal.Origin = Made.GetPlace(bone);
    const Vector3 aim = statement.TakeOption("aim", Vector3());
    // The first number turns about Y and the second, negated, about X: aim=30,10 gives the angles
    // (-10, 30, 0).
    decal.Aim = Quaternion::FromEuler({-aim.Y, aim.X, 0});
    decal.Layer = statement.TakeOption("layer", 0.0f);
    decal.Bone = statement.TakeOption("with").value_or("");
    if (!decal.Bone.empty()) GetBone(decal.Bone, statement);

    if (statement.Verb == "spot") {
        decal.Points = {statement.TakeTwo() * size};
        decal.Size = statement.TakeTwo() * size;
        decal.Shift = statement.TakeOption("off", Vector3()).XY() * size;
        decal.Turn = statement.TakeOption("turn", 0.0f);
    } else {
        decal.Is = statement.Verb == "line" ? Decal::Form::Line : Decal::Form::Patch;
        if (decal.Is == Decal::Form::Line) decal.Size.X = statement.TakeNumber() * size;
        // A line takes exactly three points after its width. A patch takes three or more, until
        // the numbers run out.
        while (decal.Points.size() < 3 || (decal.Is == Decal::Form::Patch && !statement.Numbers.empty())) {
            decal.Points.push_back(statement.TakeTwo() * size);
        }
    }
    const Shell& shell = GetShell(_shell, statement);
    const auto hits = [&](Vector2 point) { return FindPlaceOn(shell, decal, point).has_value(); };
    const bool isLine = decal.Is == Decal::Form::Line;  // which doesn't pass through its second point
    // Tests against the shell as built so far, so solids that a decal lies on must come before it.
    if (IsCheckingData() &&
        !(isLine ? hits(decal.Points[0]) && hits(decal.Points[2]) : std::ranges::all_of(decal.Points, hits))) {
        statement.Fail("it misses the " + _shell);
    }
    Made.Decals.push_back(std::move(decal));
}

}  // namespace Vantrell
