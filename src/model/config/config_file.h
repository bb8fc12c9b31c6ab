// One file of the game's configuration: its class lists its fields like any record, and derives from this.
// Once all files of a set are read, each one's Init builds what follows from its content. Init must not ask Config: the
// set isn't complete yet.
#pragma once

namespace Vantrell::Game {

enum class ConfigFileLocation : int { Local, Downloaded };

class ConfigFile {
public:
    virtual ~ConfigFile() = default;

    void SetLocation(ConfigFileLocation location) { _location = location; }
    ConfigFileLocation GetLocation() const { return _location; }

    virtual void Init() {}
    virtual void LateInit() {}  // after the Init of all files
    virtual bool IsValid() const { return true; }

private:
    ConfigFileLocation _location = ConfigFileLocation::Local;
};

}  // namespace Vantrell::Game
