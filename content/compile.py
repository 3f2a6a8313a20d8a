#!/usr/bin/env python3
"""Compiles the sample game into the tables, pictures and other data that a game server needs.

tables/NAME.json contains the rows of the table NAME, as a list, or as an object with a name for each
row. Fields are written as in the schema, with these abbreviations:
  "@gold"          the id of the row, text or picture named gold, in any table
  "<welcome.lua"   the contents of scripts/welcome.lua
  "PerEffect"      in a skill: a list of effects with their values, instead of a list per field
  "Picture"        in a grid: its cells as rows of characters, explained in grid_signs.json
  "...LuaConfig"   a JSON object that the table contains as text
texts/LANGUAGE.json contains all texts that players read, in one language.
avoided_words.json contains words that no text may use, as patterns, and the words to use instead.
server/NAME.json contains the field NAME of the data that only the server knows, such as a new player.
"""

import argparse
import collections
import json
import pathlib
import re
import subprocess
import sys
import tempfile

import pictures

HERE = pathlib.Path(__file__).parent

# The default values of the fields that an effect in the tables may leave out.
EFFECT = {"Effects": 0, "Targets": "Target", "Parameters": [0, 0], "Parameters2": [0, 0],
          "ParametersString": "", "Turns": 0, "ReqSkillLevels": 0, "Conditions": [],
          "PassiveSkillTriggers": "NULL"}


def without_repeats(pairs):
    """Returns a JSON object. Fails if a name appears twice, since only the last entry would be kept."""
    entries = dict(pairs)
    if len(entries) != len(pairs):
        names = [name for name, _ in pairs]
        raise ValueError(f"duplicate entries: {', '.join(n for n in entries if names.count(n) > 1)}")
    return entries


def load(path):
    try:
        return json.loads((HERE / path).read_text(encoding="utf-8"),
                          object_pairs_hook=without_repeats)
    except ValueError as error:
        raise ValueError(f"{path}: {error}") from error


LAST_TEAM_LEVEL = 500  # takes a player about four years
MAX_TEAM_EXPERIENCE = 65000  # for one level; the table has room for 65535

# The game's list of languages. It also says which field of the text table belongs to each language.
LANGUAGE_LIST = HERE.parent / "src/data/tables/languages.h"
LANGUAGES = {field: language for language, field in re.findall(
    r'USE\(\w+, \d+, "(\w+)", (\w+)\)', LANGUAGE_LIST.read_text(encoding="utf-8"))}
# Texts that the client needs before a server has sent it any.
EARLY_TEXT = re.compile("(T_LOADING|T_PRIVACY_POLICY|T_GAME_RELOAD|T_MAINTENANCE|T_CLIENT_UPDATE"
                        "|I_TROUBLE|URL|GENERIC)_|B_OK$")

# One-letter words, which must not be at the end of a line.
SHORT_WORDS = {"pl": "aiouwz", "ru": "авикосу"}


def without_words(text):
    """Returns what translations must have in common: placeholders, tags and line breaks."""
    return collections.Counter(re.findall(r"\{[^{}]*\}|<[^<>]*>|\n", text))


def hold_lines_together(text, language):
    """Returns the text with no-break spaces before punctuation marks, after short words and after numbers."""
    text = re.sub(" (?=[!?:;%])", "\u00a0", text)
    if language in SHORT_WORDS:
        text = re.sub(rf"\b([{SHORT_WORDS[language]}]) ", "\\1\u00a0", text, flags=re.IGNORECASE)
    # Keeps each number on the same line as the next word. English texts stay as they are, since layouts
    # contain exact copies of them. So do short texts, since they have no room for another line.
    if language != "en" and len(text) > 40:
        text = re.sub(r"(\{\w+\}|\d) (?=[^\W\d])", "\\1\u00a0", text)
        text = re.sub(r": (\{\w+\})$", ":\u00a0\\1", text)
    return text


def avoided_words(texts, language, avoided):
    for key, text in texts.items():
        for word, better in (avoided["all"] | avoided.get(language, {})).items():
            if found := re.search(word, text, re.IGNORECASE):
                yield f"texts/{language}.json: {key} uses {found[0]} instead of {better}"


def read_texts():
    """Returns the rows of the table of texts by key, and checks the translations."""
    written = {path.stem for path in (HERE / "texts").glob("*.json")}
    if lacking := written ^ set(LANGUAGES.values()):
        raise ValueError(f"texts/ and {LANGUAGE_LIST} have different languages: {', '.join(sorted(lacking))}")
    languages = {language: load(f"texts/{language}.json") for language in LANGUAGES.values()}
    english = languages["en"]
    avoided = load("avoided_words.json")
    faults = []
    for language, texts in languages.items():
        faults += [f"texts/{language}.json lacks {key}" for key in english if not texts.get(key)]
        faults += [f"texts/{language}.json has {key}, but English doesn't"
                   for key in texts.keys() - english.keys()]
        faults += [f"texts/{language}.json: {key} has other placeholders, tags or line breaks than English"
                   for key, text in texts.items()
                   if without_words(text) != without_words(english.get(key, text))]
        faults += avoided_words(texts, language, avoided)
    if faults:
        raise ValueError("\n".join(faults))
    return {key: {"Id": number, "Key": key,
                  **{field: hold_lines_together(languages[language][key], language)
                     for field, language in LANGUAGES.items()}}
            for number, key in enumerate(english, 1)}


def write_early_texts(texts, packed):
    """Writes the texts that come with the client, as the layout of the component that holds them."""
    name = "PreloadedLocalizationTags"
    tags = []
    for key, row in texts.items():
        if EARLY_TEXT.match(key):
            values = " ".join(f"{field}: {json.dumps(row[field], ensure_ascii=False)}"
                              for field in LANGUAGES)
            tags.append(f'    {{ Tag: "{key}" Values: {{ {values} }} }}\n')
    folder = packed / "templates/Parts"
    folder.mkdir(parents=True, exist_ok=True)
    (folder / f"{name}.tree").write_text(
        f'object "{name}" {{\n  {name} {{ Tags: [\n{"".join(tags)}  ] }}\n}}\n', encoding="utf-8")


def spread_effects(skill):
    """Turns the list of effects into the lists per field that the table holds."""
    effects = skill.pop("PerEffect")
    used = {"Targets", "Conditions"}.union(*effects)
    if used - EFFECT.keys():
        raise ValueError(f"unknown fields of effects: {used - EFFECT.keys()}")
    for field in EFFECT:  # not `used`, since the order of a set differs with each build
        if field not in used:
            continue
        values = [effect.get(field, EFFECT[field]) for effect in effects]
        if field == "Conditions":
            skill[field] = [{"Collection": conditions} if conditions else {}
                            for conditions in values]
        elif field in ("Parameters", "Parameters2"):
            skill[field] = [value for pair in values for value in pair]
        else:
            skill[field] = values


def draw_grid(grid, signs):
    picture = grid.pop("Picture")
    if len({len(row) for row in picture}) != 1:
        raise ValueError(f"the rows of grid {grid['Id']} differ in length")
    grid["SizeX"], grid["SizeY"] = len(picture[0]), len(picture)
    grid["Tiles"] = [signs[sign] for row in picture for sign in row]


def name_product(offer):
    """Adds the store's product. Offers with the same price share one, and are told apart by SubId."""
    price = offer.get("Price", "P0")[1:]
    if price != "0":
        # Puts the rewards last, since another order of the fields would change the compiled file.
        offer.update(ProductId=f"com.brannick.game.offer.{price}", SubId=offer["Id"],
                     Rewards=offer.pop("Rewards", []))


def share_chances(loot):
    """Scales the chances so that their sum is 1, since players see them as parts of a whole."""
    whole = sum(row.get("Chance", 0) for row in loot["Collection"]) or 1
    for row in loot["Collection"]:
        row["Chance"] = row.get("Chance", 0) / whole


def continue_team_levels(levels):
    """Adds team levels for players who play for years.

    The new levels need more stars than any hero has, so no hero gets stronger. But the team can still take
    in heroes, or players would run out of room for new ones."""
    stars = levels[-1]["Stars"] + 1
    for level in range(len(levels) + 1, LAST_TEAM_LEVEL + 1):
        experience = 4 * level * level + 12 * level + 40  # as in the levels before
        levels.append({"Level": level, "Stars": stars, "Exp": min(experience, MAX_TEAM_EXPERIENCE)})


def check_events(events, milestones):
    """Checks that no events share a player's progress.

    The server keeps claimed milestones by their Version, and points as an item."""
    owners = {}
    for name, event in events:
        shared = [("milestones of the same Version", step.get("Version", 0))
                  for step in milestones if step["Id"] in event.get("Milestones", [])]
        if "ScoreItemId" in event:
            shared.append(("the same ScoreItemId", event["ScoreItemId"]))
        for what in shared:
            owner = owners.setdefault(what, name)
            if owner != name:
                raise ValueError(f"the events {owner} and {name} have {what[0]}, "
                                 "so they would share the progress of a player")


def rows_of(table):
    return list(table.values()) if isinstance(table, dict) else table


class Names:
    """The ids of rows, texts and pictures by name. All columns with the same name refer to the same table."""

    def __init__(self):
        self._ids = {}  # the id and the table of each row, text or picture, by its name
        self._tables = {}  # the table that each column refers to

    def add(self, table, ids):
        if ids.keys() & self._ids.keys():
            raise ValueError(f"two rows are called {', '.join(ids.keys() & self._ids.keys())}")
        self._ids |= {name: (number, table) for name, number in ids.items()}

    def find(self, name, column):
        number, table = self._ids.get(name, (None, None))
        if number is None:
            raise ValueError(f"no row is called {name}")
        usual = self._tables.setdefault(column, table)
        if table != usual:
            raise ValueError(f"{column} refers to {usual}, but {name} is one of {table}")
        return number


def collect_names(tables, graphics):
    names = Names()
    for name, table in tables.items():
        if name == "GameSettings" or not isinstance(table, dict):
            continue
        ids = {row_name: row.get("Id", row.get("ID")) for row_name, row in table.items()}
        if len(set(ids.values())) != len(ids):
            raise ValueError(f"two rows of {name} have the same id")
        names.add(name, ids)
    names.add("the pictures", {file["ShortName"]: file["Id"] for file in graphics})
    return names


def resolve(value, names, column=""):
    if isinstance(value, dict):
        return {key: json.dumps(entry) if key.endswith("LuaConfig") else resolve(entry, names, key)
                for key, entry in value.items()}
    if isinstance(value, list):
        return [resolve(entry, names, column) for entry in value]
    if isinstance(value, str) and re.fullmatch(r"@\w+", value):
        return names.find(value[1:], column)
    if isinstance(value, str) and re.fullmatch(r"<\w+\.lua", value):
        return (HERE / "scripts" / value[1:]).read_text(encoding="utf-8")
    return value


def spread_rules(rules, params):
    """Returns a rule for each level, from rules that name what differs on one or several levels."""
    spread = {}
    for rule in rules:
        for number in range(rule["LevelNo"], rule.get("LastLevelNo", rule["LevelNo"]) + 1):
            row = spread.setdefault((rule["Type"], number), {
                "Type": rule["Type"], "LevelNo": number, "Params": params})
            row["Params"] = row["Params"] | rule["Params"]
    return list(spread.values())


def read_tables(texts, cache):
    """Returns the tables, the server's own data, and the pictures. `cache` keeps pictures from earlier builds."""
    tables = {path.stem: load(path.relative_to(HERE))
              for path in sorted((HERE / "tables").glob("*.json"))}
    tables["StaticClientStrings"] = texts
    for skill in rows_of(tables["StaticSkills"]):
        spread_effects(skill)
    signs = load("grid_signs.json")
    for grid in rows_of(tables["StaticLevelGrids"]):
        draw_grid(grid, signs)
    for offer in rows_of(tables["StaticOffers"]):
        name_product(offer)
    for loot in rows_of(tables["StaticLoots"]):
        share_chances(loot)
    continue_team_levels(tables["StaticHeroExps"])
    drawn = pictures.draw(tables, cache)
    names = collect_names(tables, drawn.list)
    server = {path.stem: resolve(load(path.relative_to(HERE)), names, path.stem)
              for path in sorted((HERE / "server").glob("*.json"))}
    server["LevelRules"] = spread_rules(server["LevelRules"], server["BattleParams"])
    for records in [*server["NewPlayer"].values(), *server["VeteranPlayer"].values(),
                    server["DailyMessages"]]:
        for number, record in enumerate(records if isinstance(records, list) else [], 1):
            record["Id"] = number  # flatc sorts the records by this id
    server["Graphics"] = {"Collection": drawn.list}
    resolved = {
        name: resolve(table if name == "GameSettings" else {"Collection": rows_of(table)}, names)
        for name, table in tables.items()}
    check_events(zip(tables["StaticEvents"], resolved["StaticEvents"]["Collection"]),
                 resolved["StaticMilestones"]["Collection"])
    return resolved, server, drawn


def find_schemas(folder):
    """Returns the schema file of each table, and the table's name with its namespace."""
    found = {}
    for schema in sorted([*folder.glob("data/tables/static/*.fbs"), *folder.glob("server/*.fbs")]):
        text = schema.read_text(encoding="utf-8")
        namespace = re.search(r"^namespace (.+);", text, re.M)[1]
        for name in re.findall(r"^table (\w+)", text, re.M):
            found[name] = schema, f"{namespace}.{name}"
    return found


def main():
    options = argparse.ArgumentParser(description=__doc__.splitlines()[0])
    options.add_argument("--flatc", default="flatc")
    options.add_argument("--schemas", type=pathlib.Path, default=HERE.parent / "src",
                         help="the folder that the schemas' includes start from")
    options.add_argument("output", type=pathlib.Path)
    options = options.parse_args()
    static_data = options.output / "static_data"
    static_data.mkdir(parents=True, exist_ok=True)
    schemas = find_schemas(options.schemas)
    texts = read_texts()
    tables, server, drawn = read_tables(texts, options.output / "drawn")
    drawn.write(options.output / "graphics", options.output / "packed")
    write_early_texts(texts, options.output / "packed")
    with tempfile.TemporaryDirectory(dir=options.output) as work:
        def compile_table(name, table, target):
            source = pathlib.Path(work, name + ".json")
            source.write_text(json.dumps(table, ensure_ascii=False), encoding="utf-8")
            schema, root_type = schemas[name]
            subprocess.run([options.flatc, "--binary", "--no-warnings", "-I", options.schemas,
                            "--root-type", root_type, "-o", work, schema, source], check=True)
            pathlib.Path(work, name + ".bin").replace(target)

        for name, table in tables.items():
            compile_table(name, table, static_data / name)
        compile_table("ServerData", server, options.output / "server_data")


if __name__ == "__main__":
    try:
        main()
    except (ValueError, KeyError, subprocess.CalledProcessError) as error:
        sys.exit(f"compile.py: {error}")
