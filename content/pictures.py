"""Draws the pictures of the sample game: small ones, the same with each build."""

import colorsys
import hashlib
import json
import math
import struct
import zlib

COLORS = {"Red": (205, 62, 48), "Green": (84, 160, 62), "Blue": (58, 112, 200),
          "Yellow": (222, 172, 40), "Purple": (142, 74, 176)}
LANDSCAPES = {"home": ((250, 206, 140), (96, 124, 84)), "forest": ((168, 208, 226), (64, 112, 62)),
              "marsh": ((178, 184, 150), (88, 98, 58)), "mountain": ((150, 170, 206), (96, 92, 108))}


def png(width, height, color_of):
    rows = b"".join(b"\0" + b"".join(bytes(color_of((x + 0.5) / width, (y + 0.5) / height))
                                     for x in range(width)) for y in range(height))

    def chunk(kind, data):
        return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))
    return (b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">IIBBBBB", width, height, 8, 6, 0, 0, 0))
            + chunk(b"IDAT", zlib.compress(rows, 9)) + chunk(b"IEND", b""))


def blend(below, above, part):
    """`above` laid over `below`: not at all for a part of 0 or less, wholly for 1 or more."""
    part = min(1, max(0, part))
    return tuple(low + (high - low) * part for low, high in zip(below, above))


def lit(color, light):
    return tuple(min(255, part * light) for part in color)


def badge(color, corners, size=64):
    """A round badge with a star, by whose corners pictures are told apart."""
    def color_of(x, y):
        x, y = x * 2 - 1, y * 2 - 1
        distance, pixel = math.hypot(x, y), 2 / size
        star = 0.5 + 0.16 * math.cos(corners * math.atan2(x, -y))
        inner = blend(color, lit(color, 1.7), (star - distance) / pixel + 0.5)
        shown = blend(inner, lit(color, 0.6), (distance - 0.88) / pixel + 0.5)
        return (*map(int, shown), int(255 * min(1, max(0, (1 - distance) / pixel))))
    return png(size, size, color_of)


def landscape(sky, hills, scale):
    width, height = 72 * scale, 128 * scale

    def color_of(x, y):
        far = (y - 0.46 - 0.08 * math.sin(x * 4 + 2)) * height + 0.5
        near = (y - 0.62 - 0.06 * math.sin(x * 7)) * height + 0.5
        return (*map(int, blend(blend(lit(sky, 1.1 - 0.3 * y), lit(hills, 1.3), far), hills, near)), 255)
    return png(width, height, color_of)


class Pictures:
    """The files, and the lists in which clients find them."""

    def __init__(self):
        self.files = {}
        self.list = []
        self.shipped = []

    def add(self, file_id, short_name, data, quality=100, is_shipped=False):
        name = f"{short_name}_{hashlib.md5(data).hexdigest()}.png"
        self.files[name] = data
        self.list.append({"Id": file_id, "Name": name, "Quality": quality, "ShortName": short_name})
        if is_shipped:
            self.shipped.append({"Id": file_id, "Quality": quality, "FileName": name})
        return file_id

    def add_landscape(self, file_id, short_name, landscape_name, is_shipped=False):
        for quality, scale in ((100, 2), (50, 1)):
            self.add(file_id, short_name, landscape(*LANDSCAPES[landscape_name], scale), quality,
                     is_shipped and quality == 50)
        return file_id

    def write(self, folder, packed):
        """The folder for the server, and what comes with the client."""
        shipped = packed / "bundles_included"
        for path in (folder, shipped):
            path.mkdir(parents=True, exist_ok=True)
        for name, data in self.files.items():
            (folder / name).write_bytes(data)
        for entry in self.shipped:
            (shipped / entry["FileName"].lower()).write_bytes(self.files[entry["FileName"]])
        (packed / "bundles_included.json").write_text(json.dumps(self.shipped, indent=1) + "\n")


def draw(tables):
    """Gives heroes, enemies, items and levels pictures of their own."""
    pictures = Pictures()
    pictures.add_landscape(30000, "ui__home__homebackground01", "home", is_shipped=True)
    for name, hero in tables["StaticHeroes"].items():
        image = badge(COLORS[hero["Color"]], 3 + hero["Id"] % 7)
        file_id = pictures.add(10000 + hero["Id"], f"hero_{name}", image, is_shipped=name == "odrun")
        hero["AvatarFile"] = hero["PlayerAvatarFile"] = hero["BodyFile"] = file_id
    for name, enemy in tables["StaticEnemies"].items():
        image = badge(COLORS[enemy["Color"]], 4 + enemy["Id"] % 5)
        enemy["BodyFile"] = pictures.add(40000 + enemy["Id"], f"enemy_{name}", image)
    for name, item in tables["StaticItems"].items():
        hue = item["Id"] * 0.38 % 1  # neighbours look unlike
        color = [part * 255 for part in colorsys.hsv_to_rgb(hue, 0.6, 0.8)]
        image = badge(color, 3 + item["Id"] % 7)
        item["File"] = pictures.add(20000 + item["Id"], f"item_{name}", image)
    backgrounds = {f"@{name}": pictures.add_landscape(30000 + tier["Id"], f"battle_{name}",
                                                      name.removesuffix("_tier"))
                   for name, tier in tables["StaticLevelTiers"].items()}
    for level in tables["StaticLevels"]:
        level["BackgroundFile"] = backgrounds.get(level.get("TierId"), 30001)
    return pictures
