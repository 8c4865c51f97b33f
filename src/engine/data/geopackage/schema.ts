/** What makes an SQLite file a GeoPackage, and the tables of our own that say what GeoPackage can't. */
import { formChanges } from './formChanges'

/** "GPKG", and the edition 1.3 of the standard. */
export const applicationId = 0x47504b47
/**
 * 1 * 10000 + 3 * 100, for edition 1.3. It goes into user_version, beside the application id, and
 * both lie in the header of the SQLite file, where they can be read without opening a table. It
 * says nothing about our own tables: their form is counted in gpkgext_quorvi_form, as the number
 * of form changes plus 1, which is 1 while that list is empty.
 */
const edition = 10300

/**
 * The definition of system 4326 as well-known text. `newFile` sets it between single quotes in its
 * SQL, so it must not contain one itself; double quotes do no harm there. The pieces are joined
 * with nothing between them, so the commas at their ends belong to the text.
 */
const wgs84 =
  'GEOGCS["WGS 84",DATUM["WGS_1984",SPHEROID["WGS 84",6378137,298.257223563,AUTHORITY["EPSG","7030"]],' +
  'AUTHORITY["EPSG","6326"]],PRIMEM["Greenwich",0,AUTHORITY["EPSG","8901"]],UNIT["degree",0.0174532925199433,' +
  'AUTHORITY["EPSG","9122"]],AUTHORITY["EPSG","4326"]]'

/**
 * For an empty database, and to be run once: these tables are created without IF NOT EXISTS, so a
 * second run fails, while `ownTables` can be repeated. The systems come first because the other
 * two tables refer to them. Where foreign keys are enforced, a dataset in a further system needs
 * that system's row before its own, and its row in gpkg_contents before the one in
 * gpkg_geometry_columns. That last table allows one geometry column for each table.
 */
export const newFile = `
PRAGMA application_id = ${applicationId};
PRAGMA user_version = ${edition};
CREATE TABLE gpkg_spatial_ref_sys (
  srs_name TEXT NOT NULL,
  srs_id INTEGER NOT NULL PRIMARY KEY,
  organization TEXT NOT NULL,
  organization_coordsys_id INTEGER NOT NULL,
  definition TEXT NOT NULL,
  description TEXT
);
INSERT INTO gpkg_spatial_ref_sys VALUES
  ('Undefined cartesian SRS', -1, 'NONE', -1, 'undefined', 'undefined cartesian coordinate reference system'),
  ('Undefined geographic SRS', 0, 'NONE', 0, 'undefined', 'undefined geographic coordinate reference system'),
  ('WGS 84', 4326, 'EPSG', 4326, '${wgs84}', 'longitude and latitude in degrees');
CREATE TABLE gpkg_contents (
  table_name TEXT NOT NULL PRIMARY KEY,
  data_type TEXT NOT NULL,
  identifier TEXT UNIQUE,
  description TEXT DEFAULT '',
  last_change DATETIME NOT NULL DEFAULT (strftime('%Y-%m-%dT%H:%M:%fZ','now')),
  min_x DOUBLE, min_y DOUBLE, max_x DOUBLE, max_y DOUBLE,
  srs_id INTEGER,
  CONSTRAINT fk_gc_r_srs_id FOREIGN KEY (srs_id) REFERENCES gpkg_spatial_ref_sys(srs_id)
);
CREATE TABLE gpkg_geometry_columns (
  table_name TEXT NOT NULL,
  column_name TEXT NOT NULL,
  geometry_type_name TEXT NOT NULL,
  srs_id INTEGER NOT NULL,
  z TINYINT NOT NULL,
  m TINYINT NOT NULL,
  CONSTRAINT pk_geom_cols PRIMARY KEY (table_name, column_name),
  CONSTRAINT uk_gc_table_name UNIQUE (table_name),
  CONSTRAINT fk_gc_tn FOREIGN KEY (table_name) REFERENCES gpkg_contents(table_name),
  CONSTRAINT fk_gc_srs FOREIGN KEY (srs_id) REFERENCES gpkg_spatial_ref_sys(srs_id)
);
`

/**
 * Ours: the kind of each dataset, and of its fields what a column can't say. Registered as an extension, so that
 * other programs leave these tables alone and don't list them.
 */
export const ownTables = `
CREATE TABLE IF NOT EXISTS gpkg_extensions (
  table_name TEXT,
  column_name TEXT,
  extension_name TEXT NOT NULL,
  definition TEXT NOT NULL,
  scope TEXT NOT NULL,
  CONSTRAINT ge_tce UNIQUE (table_name, column_name, extension_name)
);
CREATE TABLE IF NOT EXISTS gpkgext_quorvi_file (
  description TEXT NOT NULL
);
CREATE TABLE IF NOT EXISTS gpkgext_quorvi_form (
  number INTEGER NOT NULL
);
INSERT INTO gpkgext_quorvi_form SELECT ${formChanges.length + 1}
  WHERE NOT EXISTS (SELECT 1 FROM gpkgext_quorvi_form);
CREATE TABLE IF NOT EXISTS gpkgext_quorvi_datasets (
  name TEXT NOT NULL PRIMARY KEY,
  kind INTEGER NOT NULL,
  bands INTEGER NOT NULL DEFAULT 0
);
CREATE TABLE IF NOT EXISTS gpkgext_quorvi_fields (
  dataset TEXT NOT NULL,
  name TEXT NOT NULL,
  caption TEXT NOT NULL,
  type INTEGER NOT NULL,
  required INTEGER NOT NULL,
  PRIMARY KEY (dataset, name)
);
INSERT OR IGNORE INTO gpkg_extensions VALUES
  ('gpkgext_quorvi_file', 'description', 'quorvi_datasets', 'Kinds of dataset and field', 'read-write'),
  ('gpkgext_quorvi_form', 'number', 'quorvi_datasets', 'Kinds of dataset and field', 'read-write'),
  ('gpkgext_quorvi_datasets', 'kind', 'quorvi_datasets', 'Kinds of dataset and field', 'read-write'),
  ('gpkgext_quorvi_fields', 'type', 'quorvi_datasets', 'Kinds of dataset and field', 'read-write');
`
